/// <summary>
/// The hero of the run. Boards are stored row by row, with the blessing's instance in each taken slot.
/// </summary>
public sealed class PlayerSave
{
    /// <summary>"PlayerType" and the hero's name. If it is there, <see cref="playerType"/> doesn't count.</summary>
    public string? playerId;
    public PlayerType playerType;
    public int currentHp;
    public int bingoClampedHp;
    public int currentShield;
    public int currentEnergy;
    public int permanentStatPoints;
    public List<BlessSaveData> ownedBlessings = [];
    public List<KarmaCardSaveData> acquiredKarmaCards = [];
    public string?[] bingoBoard = new string?[BoardSize.LargeSlots];
    public bool[] cursedSlots = new bool[BoardSize.LargeSlots];
    public string?[] bingoBoard3x3 = new string?[BoardSize.SmallSlots];
    public bool[] cursedSlots3x3 = new bool[BoardSize.SmallSlots];

    /// <summary>Which of the two boards is played on: 3 or 4.</summary>
    public int bingoSize = BoardSize.Small;

    /// <summary>The hero is dead, and it isn't decided yet whether he comes back.</summary>
    public bool isDefeated;

    /// <summary>A run brings its hero back once.</summary>
    public bool isReviveUsed;

    /// <summary>The revival that some heroes have by themselves comes once a run, too.</summary>
    public bool isPassiveReviveUsed;

    /// <summary>He was hurt in this run, or has felled its boss.</summary>
    public bool isUnhurtOver;

    /// <summary>How much his revivals have raised his attack, as a fraction.</summary>
    public float revivalAttack;

    /// <summary>How much food has raised his health, as a fraction: 0.1 is a tenth more.</summary>
    public float maxHpBonus;

    /// <summary>Each of them may have made him stronger.</summary>
    public int lostBlessings;

    /// <summary>What he had gathered for his skill. Only he knows what the numbers mean.</summary>
    public List<float> gathered = [];
}
