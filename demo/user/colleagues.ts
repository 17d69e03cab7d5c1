/*
 * Invents further people for a demo company, as many as the caller wants. Each takes job,
 * department, site and language from somebody already there, and name, looks and notes from
 * chance. Names are kept in groups, so that first name, family name and tone of skin are drawn
 * from the same one. All draws go through one generator, which makeColleagues creates and hands
 * on.
 */
import { Random } from "../random";
import type { Person } from "./first-people";

/** Names that go together, and the tones of skin that often do. */
interface Names {
  /**
   * Both numbers are on the scale from 0 to 7 that the written lists of people use, the lower one
   * first. Equal numbers, as in [2, 2], leave a single tone.
   */
  skin: readonly [lightest: number, darkest: number];
  women: string[];
  men: string[];
  /**
   * One list for women and men. A family name with a form for each of them would fit only some of
   * the people who get it.
   */
  families: string[];
}

/**
 * Lets the lists below run over several lines, as a line break with its indent counts as one gap,
 * like a space. A name of two words would fall apart into two entries, so each has to be a single
 * word. Without the trim, a text with space at its start would give an empty first name.
 */
const words = (text: string) => text.trim().split(/\s+/);

/**
 * A group is picked first and names only within it, so the number of its names does not change how
 * often a group comes up. A new group needs names in all three lists, as makeColleague may draw
 * from each of them.
 */
const NAMES: Names[] = [
  {
    skin: [0, 1],
    women: words(`Lea Mia Hannah Marie Sophie Clara Frieda Greta Johanna Katrin Heike Ulrike Jana
      Lotte Paula Franziska Theresa Antonia Svenja Annika Charlotte Ida Renate Gisela`),
    men: words(`Finn Paul Emil Moritz Felix Anton Matthias Jürgen Stefan Thomas Florian Niklas
      Lukas Maximilian Jakob Hannes Christian Andreas Torsten Dirk Karl Leon Philipp Rolf`),
    families: words(`Schmidt Schneider Meyer Wagner Becker Schulz Koch Bauer Richter Klein Wolf
      Neumann Schwarz Braun Zimmermann Hartmann Lange Vogel Böhm Engel Keller Busch Lorenz Winter
      Kaiser Haas Franke Ziegler Brandt Seidel Pohl Jansen Behrens Carstens Thiele Voß`),
  },
  {
    skin: [0, 1],
    women: words(`Hanna Julia Ewa Magdalena Joanna Monika Alicja Barbara Dorota Natalia Aleksandra
      Karolina Weronika Kinga Iwona Renata Beata Justyna Marta Iryna Olena Tetiana Daryna Solomiia`),
    men: words(`Jakub Kacper Adam Paweł Tomasz Krzysztof Michał Wojciech Andrzej Grzegorz Rafał
      Maciej Szymon Filip Bartosz Dawid Sebastian Zbigniew Janusz Taras Bohdan Ostap Yaroslav Roman`),
    families: words(`Mazur Krawczyk Kaczmarek Zając Król Wieczorek Wróbel Stępień Duda Sikora Baran
      Szewczyk Pietrzak Marciniak Jabłonowicz Kubiak Wilk Lis Kołodziej Górka Bąk Chmiel Czarnik
      Urban Bondarenko Tkachenko Melnyk Kravets Savchuk Marchenko Rudenko Lysenko Hrytsenko Panchuk`),
  },
  {
    skin: [1, 3],
    women: words(`Maria Ana Mariana Lucía Carmen Pilar Catarina Leonor Matilde Joana Rita Teresa
      Marta Paula Elena Isabel Raquel Nuria Rocío Cristina Valentina Camila Daniela Gabriela`),
    men: words(`Pedro Rui Miguel Carlos Javier Álvaro Nuno Duarte Afonso Gonçalo Bruno Ricardo
      Pablo Sergio Andrés Fernando Alejandro Rafael Manuel Jorge Mateo Emilio Héctor Luís`),
    families:
      words(`Silva Santos Pereira Costa Oliveira Rodrigues Martins Lopes Marques Gomes Ribeiro
      Pinto Moreira Teixeira Correia Mendes Nunes Vieira García Martínez López Sánchez Torres Romero
      Navarro Domínguez Gil Vázquez Serrano Blanco Molina Ortega Delgado Castro Rubio Iglesias`),
  },
  {
    skin: [0, 2],
    women: words(`Francesca Chiara Alessia Martina Federica Silvia Elisa Ilaria Camille Manon Élodie
      Juliette Léa Inès Margaux Pauline Amélie Claire Céline Nathalie Sandrine Marion Lucie Agathe`),
    men: words(`Marco Luca Matteo Davide Simone Alessandro Lorenzo Stefano Antoine Hugo Rémi Julien
      Théo Maxime Baptiste Clément Nicolas Olivier Mathieu Vincent Étienne Gabriel Louis Benoît`),
    families: words(`Rossi Russo Esposito Ricci Marino Greco Gallo Conte Lombardi Fontana Barbieri
      Rinaldi Caruso Ferrara Martin Bernard Moreau Laurent Girard Lefebvre Roux Fournier Mercier
      Blanchard Gauthier Perrin Chevalier Renard Colin Lemaire Bonnet Faure Rousseau Garnier`),
  },
  {
    skin: [0, 1],
    women: words(`Emma Amelia Emily Alice Lucy Harriet Aoife Niamh Ciara Fiona Isla Eilidh
      Astrid Freja Sigrid Linnea Ebba Tuva Karin Maren Eeva Helmi Sanna Kaisa`),
    men: words(`Jack Oliver James William Harry George Connor Ewan Callum Declan Rory Patrick
      Erik Anders Magnus Nils Gustav Axel Håkon Sindre Juhani Antti Eero Ville`),
    families:
      words(`Smith Jones Taylor Brown Wilson Evans Walker Wright Kelly Byrne Campbell Stewart
      Robinson Thompson Hughes Edwards Cooper Ward Gallagher Doyle Andersen Hansen Nilsson Eriksson
      Larsen Dahl Berglund Holm Lund Sandberg Nieminen Laine Heikkinen Koskinen Mäkelä Salonen`),
  },
  {
    skin: [2, 4],
    women: words(`Aylin Zeynep Esra Defne Selin Ebru Gizem Melis Yasmin Nour Layla Salma Hala Dina
      Samira Nadia Shirin Parisa Mahsa Nasrin Mariam Rania Lina Farah`),
    men: words(`Emre Burak Mehmet Kerem Can Onur Serkan Volkan Karim Youssef Tarek Bilal Hamza
      Khaled Rashid Ibrahim Reza Kian Arash Navid Nabil Ziad Faris Sami`),
    families: words(`Demir Kaya Şahin Çelik Yıldız Aydın Öztürk Arslan Doğan Kılıç Aslan Polat Koç
      Kurt Özkan Şimşek Khalil Mansour Nasser Saleh Haddad Khoury Aziz Hamdan Darwish Rahimi Karimi
      Hosseini Moradi Amini Sadeghi Amrani Idrissi Bennani Tazi Cherkaoui`),
  },
  {
    skin: [5, 7],
    women: words(`Amara Ngozi Adaeze Chioma Ifeoma Folake Abena Akosua Efua Adwoa Zainab Halima
      Wanjiru Makena Achieng Nyambura Naledi Lerato Nomsa Aminata Fatou Mariama Selam Hiwot`),
    men: words(`Chidi Obinna Tunde Segun Ikenna Uche Kofi Yaw Kojo Kwesi Kamau Otieno Mwangi Kiprono
      Sipho Themba Bongani Tshepo Mamadou Ousmane Cheikh Ibou Dawit Yonas`),
    families: words(`Okonkwo Adeyemi Balogun Eze Nnamdi Okoro Obi Afolabi Asante Owusu Osei Appiah
      Amoah Agyeman Darko Ofori Odhiambo Njoroge Kariuki Wambui Cheruiyot Kimani Nkosi Khumalo Mokoena
      Zulu Ndlovu Diallo Traoré Diop Ndiaye Sow Camara Tesfaye Bekele Alemu`),
  },
  {
    skin: [3, 5],
    women: words(`Ananya Divya Kavya Meera Neha Pooja Shreya Lakshmi Nisha Anjali Swati Ritu Sunita
      Deepa Radha Isha Aditi Tanvi Tharushi Dilini Sadia Ayesha Sana Nusrat`),
    men: words(`Rahul Vikram Rohan Sanjay Aditya Karthik Nikhil Manoj Amit Rajesh Varun Ashok Pranav
      Siddharth Gaurav Harish Ravi Ajay Dinesh Suresh Imran Farhan Asif Kamal`),
    families: words(`Sharma Patel Gupta Iyer Nair Reddy Kapoor Joshi Desai Kulkarni Banerjee
      Chatterjee Mukherjee Bose Verma Agarwal Malhotra Chopra Bhatt Pillai Krishnan Subramanian Rao
      Menon Shetty Hegde Khan Hussain Ahmed Malik Perera Fernando Silva Jayasuriya Rahman Chowdhury`),
  },
  {
    skin: [2, 2],
    women:
      words(`Haruka Sakura Aiko Yui Hina Misaki Nanami Kaori Emi Naoko Rin Mio Ayaka Keiko Michiko
      Tomoko Asuka Chihiro Kana Yoko Saki Reiko Mei Hana`),
    men: words(`Haruto Kenji Daiki Ren Sota Takumi Hiroshi Makoto Shota Kaito Yuto Akira Satoshi
      Kazuki Ryo Tatsuya Naoki Shin Koji Takeshi Daisuke Jun Minoru Osamu`),
    families:
      words(`Sato Suzuki Takahashi Watanabe Ito Yamamoto Nakamura Kobayashi Kato Yoshida Yamada
      Sasaki Yamaguchi Matsumoto Inoue Kimura Hayashi Shimizu Saito Mori Abe Ikeda Hashimoto Ishikawa
      Ogawa Goto Okada Hasegawa Fujita Kondo Sakamoto Endo Aoki Fukuda Nishimura Ota`),
  },
  {
    skin: [2, 2],
    women: words(`Linh Thảo Hương Lan Trang Ngọc Phương Hạnh Thu Yến Quỳnh Vy Châu Diệp Hoa Nhung My
      Oanh Tuyết Xuân Bích Loan Giang Ánh`),
    men: words(`Minh Quang Tuấn Hùng Dũng Long Nam Phúc Khang Huy Sơn Thành Đức Hiếu Việt Khoa Bảo Tài
      Trung Kiên Thắng Cường Hải Vinh`),
    families: words(`Trần Phạm Hoàng Huỳnh Phan Vũ Võ Đặng Bùi Đỗ Hồ Ngô Dương Lý Đinh Lâm Trịnh Mai
      Đào Tô Tạ Hà Cao Châu`),
  },
];

/**
 * "office hours" stands twice to come up more often: with an even pick it takes 2 of 6 draws, the
 * others 1 of 6 each. The words are spelled as in the notes of the written lists, so that both
 * kinds of people can be read alike.
 */
const NOTES = ["office hours", "office hours", "paused", "invited", "unlisted", "deactivated"];

/** Makes new people who do the same kinds of work as those who are there. */
export function makeColleagues(count: number, present: Person[]): Person[] {
  // Created once for the whole list and under a fixed name. One created for each person would
  // begin from that same name every time.
  const random = new Random("colleagues");
  // The model is drawn from those already present and not from the new ones. It can serve several
  // times, and present has to hold somebody to copy from. A count of 0 gives an empty list.
  return Array.from({ length: count }, () => makeColleague(random, random.pick(present)));
}

/**
 * The four fields come from one model together, so that a job stays with its department and site.
 */
function makeColleague(random: Random, { job, department, site, language }: Person): Person {
  const { skin, women, men, families } = random.pick(NAMES);
  // Decides three things at once: the list of first names, the length of the hair and whether a
  // beard is possible.
  const isWoman = random.chance(0.5);
  // Of 1000 people about 50 get no picture and about 400 get a note, one at most. A beard is drawn
  // at 35 in 100 and only for men with looks; for women the && ends before that draw.
  return {
    firstname: random.pick(isWoman ? women : men),
    lastname: random.pick(families),
    looks: random.chance(0.05)
      ? undefined
      : {
          hair: isWoman ? "long" : "short",
          skin: random.between(...skin),
          beard: !isWoman && random.chance(0.35),
        },
    job,
    department,
    site,
    language,
    notes: random.chance(0.4) ? [random.pick(NOTES)] : [],
  };
}
