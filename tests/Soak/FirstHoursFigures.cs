/// <summary>What new accounts have met, got and given in their first hours.</summary>
sealed class FirstHoursFigures
{
    public SortedDictionary<int, FloorFigures> Floors { get; } = [];
    public List<RunFigures> Runs { get; } = [];
    public List<QuestLook> QuestLooks { get; } = [];

    /// <summary>By the floor on which they stand.</summary>
    public Tally Fellers { get; } = new();

    /// <summary>A look at the daily quests between two runs.</summary>
    /// <param name="Minutes">Since the account began.</param>
    public sealed record QuestLook(int Account, bool IsOpen, double Minutes, int Gems, int Satiety, string Quests);

    /// <summary>What a hero got and gave on his way through a room, or through many.</summary>
    public class WayFigures
    {
        public double Seconds { get; set; }
        public int Shops { get; set; }

        /// <summary>Blessings on the board.</summary>
        public int Laid { get; set; }
        public int Bought { get; set; }

        /// <summary>Gold, as what he spent.</summary>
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

    /// <summary>Of all visits to one floor.</summary>
    public sealed class FloorFigures : WayFigures
    {
        public int Entered { get; set; }
        public int Fell { get; set; }
        public int Stuck { get; set; }
        public double Attack { get; set; }
        public double MaxHealth { get; set; }

        /// <summary>Plain ones that hit, critical or not, and what they did together.</summary>
        public int Blows { get; set; }
        public double Damage { get; set; }

        /// <summary>Parts of it that he came with, and lost here.</summary>
        public double Health { get; set; }
        public double Lost { get; set; }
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

        /// <summary>The last one.</summary>
        public int Floor { get; set; }
        public bool IsWon { get; set; }
        public string Feller { get; set; } = "";

        /// <summary>From "Set out" to the first key that counts.</summary>
        public double DarkSeconds { get; set; }

        /// <summary>In the last room.</summary>
        public double Attack { get; set; }
    }
}
