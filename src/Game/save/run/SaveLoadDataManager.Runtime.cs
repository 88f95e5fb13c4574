/// <summary>The run in progress as it is played. It is copied into the save at checkpoints and made anew from it.</summary>
public partial class SaveLoadDataManager
{
    public RunRuntime Runtime { get; } = new();

    public RunRuntime EnsureRuntime() => Runtime;

    /// <summary>There is one hero, whatever the index.</summary>
    public PlayerRuntime GetPlayerRuntime(PlayerIndex index) => Runtime.player1;

    /// <summary>Lists and boards are replaced by new ones: ask for them each time.</summary>
    public sealed partial class RunRuntime
    {
        public InventoryRuntime inventory = new();
        public PlayerRuntime player1 = new();
        public List<BlessSaveData> blessings = [];
        public List<KarmaCardSaveData> acquiredKarmaCards = [];

        /// <summary>3 or 4: which of the two boards below is played on.</summary>
        public int bingoSize = 3;
        public string?[] bingo = new string?[16];
        public bool[] cursedSlots = new bool[16];
        public string?[] bingo3x3 = new string?[9];
        public bool[] cursedSlots3x3 = new bool[9];

        public float karmaGaugePoints;
        public int karmaLevelPoints;
        public int karmaBlessingDestroyedAttackStacks;
        /// <summary>A fraction: 0.1 is a tenth more.</summary>
        public float consumableMaxHpBonusPercent;
        /// <summary>Not yet part of the lifetime total.</summary>
        public int playSeconds;
        public int stageLoop;
    }

    public sealed class PlayerRuntime
    {
        public int hp;
        public int shield;
        public int energy;
        /// <summary>Lost to a smaller maximum, and given back when it grows again.</summary>
        public int bingoClampedHp;
        public PlayerType playerType;
        /// <summary>It lies dead, and whether it comes back isn't decided.</summary>
        public bool isDefeated;
        public bool isReviveUsed;
    }

    public static int CountNonEmptyStringSlots(string?[]? slots) => slots?.Count(slot => !string.IsNullOrEmpty(slot)) ?? 0;
    public static int CountTrueInBoolArray(bool[]? slots) => slots?.Count(slot => slot) ?? 0;

    /// <summary>A copy that fits the board. Files can hold boards of any length, and slots are used by their index.</summary>
    public static T[] Board<T>(T[]? saved, int slots)
    {
        var board = new T[slots];
        saved?.AsSpan(0, Math.Min(slots, saved.Length)).CopyTo(board);
        return board;
    }
}
