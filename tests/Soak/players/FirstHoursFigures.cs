/// <summary>The figures of new players in their first hours.</summary>
sealed class FirstHoursFigures
{
    public SortedDictionary<int, FloorFigures> Floors { get; } = [];
    public List<RunFigures> Runs { get; } = [];
    public List<QuestLook> QuestLooks { get; } = [];

    /// <summary>Which foes have killed heroes, by floor and name.</summary>
    public Tally Fellers { get; } = new();

    /// <summary>A look at the daily quests between two runs.</summary>
    /// <param name="Minutes">How long the account had been played by then.</param>
    public sealed record QuestLook(int Account, bool IsOpen, double Minutes, int Gems, int Satiety, string Quests);

    /// <summary>What a hero has earned and spent on his way through a room, or through many.</summary>
    public class WayFigures
    {
        public double Seconds { get; set; }
        public int Shops { get; set; }

        /// <summary>How many blessings he has laid on the board.</summary>
        public int Laid { get; set; }
        public int Bought { get; set; }

        /// <summary>How much gold he has earned and spent.</summary>
        public int Earned { get; set; }
        public int Spent { get; set; }

        public void Add(WayFigures other)
        {
            Seconds += other.Seconds;
            Shops += other.Shops;
            Laid += other.Laid;
            Bought += other.Bought;
            Earned += other.Earned;
            Spent += other.Spent;
        }
    }

    /// <summary>The sums of all visits to one floor.</summary>
    public sealed class FloorFigures : WayFigures
    {
        public int Entered { get; set; }
        public int Fell { get; set; }
        public int Stuck { get; set; }
        public double Attack { get; set; }
        public double MaxHealth { get; set; }

        /// <summary>How many normal attacks have hit, and their damage together.</summary>
        public int Blows { get; set; }
        public double Damage { get; set; }

        /// <summary>
        /// The part of his health that he came with, and the part that he lost here, summed over all visits.
        /// </summary>
        public double Health { get; set; }
        public double Lost { get; set; }

        /// <summary>How many blows of foes have hit him, and how many of these while he was shut in.</summary>
        public int Hits { get; set; }
        public int ShutIn { get; set; }
        public int Foes { get; set; }
        public int Kinds { get; set; }
        public int Altars { get; set; }
        public int Chests { get; set; }
        public int Cards { get; set; }
        public int SideRooms { get; set; }
    }

    public sealed class RunFigures : WayFigures
    {
        public int Account { get; set; }
        public int Number { get; set; }

        /// <summary>The last floor that he reached.</summary>
        public int Floor { get; set; }
        public bool IsWon { get; set; }
        public string Feller { get; set; } = "";

        /// <summary>How long it took from "Set out" until the hero could be moved.</summary>
        public double DarkSeconds { get; set; }

        /// <summary>His attack in the last room.</summary>
        public double Attack { get; set; }
    }
}
