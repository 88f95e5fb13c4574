public partial class SaveLoadDataManager
{
    /// <summary>
    /// The run as it is played. Lists and boards are replaced by new ones: ask for them each time. What is only
    /// counted, such as <see cref="ActiveRunData.kills"/>, needs no copy here.
    /// </summary>
    public sealed class RunRuntime(SaveLoadDataManager save)
    {
        public InventoryRuntime inventory = new(save);
        public PlayerRuntime player1 = new();
        public List<BlessSaveData> blessings = [];
        public List<KarmaCardSaveData> acquiredKarmaCards = [];

        /// <summary>3 or 4: which of the two boards below is played on.</summary>
        public int bingoSize = BoardSize.Small;
        public string?[] bingo = new string?[BoardSize.LargeSlots];
        public bool[] cursedSlots = new bool[BoardSize.LargeSlots];
        public string?[] bingo3x3 = new string?[BoardSize.SmallSlots];
        public bool[] cursedSlots3x3 = new bool[BoardSize.SmallSlots];

        public float karmaGaugePoints;
        public int karmaLevelPoints;
        public int karmaBlessingDestroyedAttackStacks;

        /// <summary>A fraction: 0.1 is a tenth more.</summary>
        public float consumableMaxHpBonusPercent;

        /// <summary>The time of this run, which isn't yet part of the lifetime total.</summary>
        public int playSeconds;

        /// <summary>Always 0, since no run goes through its stages twice. Reports still name it.</summary>
        public int stageLoop;
    }
}
