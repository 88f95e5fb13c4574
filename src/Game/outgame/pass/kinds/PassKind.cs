using Engine;
using static PassService;

/// <summary>
/// What brings the levels of a pass, and whatever else is different for that. As it stands, the server counts it alone,
/// and the player gets his rewards when it has paid them.
/// </summary>
abstract class PassKind
{
    protected static PassReads Reads => Game.Own<PassReads>();

    public static PassKind Of(BattlePass pass) => Of(pass.progressionMode, pass.passId);

    /// <param name="progressionMode">Without it, the one counts that the server has told last.</param>
    public static PassKind Of(string? progressionMode, string passId) =>
        (
            string.IsNullOrEmpty(progressionMode) && Reads.ModeOf(passId) is { } known
                ? known
                : PassMode.Of(progressionMode ?? "", passId)
        ) switch
        {
            PassMode.StageClear => new StagesPass(),
            PassMode.CampaignStageClear => new ChapterPass(),
            PassMode.EquipmentDrawCount => new DrawsPass(),
            PassMode.HiddenMineFloor => new MinePass(),
            PassMode.AstraLevel => new AstraPass(),
            _ => new PointsPass(),
        };

    // Levels.

    /// <summary>What a level asks for when the server doesn't tell it. With 0, nobody gets past such a level.</summary>
    protected virtual int UsualNeed => 0;

    /// <summary>How much the player has of whatever the pass counts.</summary>
    public virtual int Count(BattlePassDetail pass) => pass.currentPassXp;

    /// <summary>How much has to be counted, from the start of the pass, until this level is reached.</summary>
    public virtual int CountAt(BattlePassDetail pass, int tier)
    {
        if (tier < 1)
            return 0;
        int sum = 0;
        foreach (BattlePassTierEntry entry in pass.tiers)
        {
            sum += entry.xpRequired > 0 ? entry.xpRequired : UsualNeed;
            if (entry.tier >= tier)
                break;
        }
        return sum;
    }

    /// <summary>The highest level whose rewards the player may take, in a pass that has levels.</summary>
    public virtual int Reached(BattlePassDetail pass) => LevelAt(pass.tiers, Count(pass), UsualNeed, HighestOf(pass));

    /// <summary>Writes what this device has counted since into a copy of the server's answer.</summary>
    public virtual void Refresh(BattlePassDetail pass) { }

    // Claims.

    /// <summary>
    /// Points are the pass's own: they can be bought, and are counted anew from each level on. The server knows them
    /// all, so the player gets his rewards at once.
    /// </summary>
    public virtual bool HasPoints => false;

    /// <summary>Tells the server what it may not know yet, or it would refuse the claim.</summary>
    public virtual Task SyncBeforeClaim() => Task.CompletedTask;

    // What the player reads.

    /// <summary>Whether he has heard of what the pass counts. Before that, the list doesn't show it.</summary>
    public virtual bool IsKnown => true;

    /// <summary>Each level is a stage, so there is no way between two of them that could be shown.</summary>
    public virtual bool HasStages => false;

    /// <summary>A gauge shows how far it is to the next level.</summary>
    public virtual bool HasGauge => false;

    /// <summary>The signs of the levels show how much was counted there, and not the levels' own numbers.</summary>
    public virtual bool HasCountedSigns => false;

    /// <summary>The picture of what is counted. Null for that of the points.</summary>
    public virtual Picture? Icon => null;

    /// <summary>Whether the gauge has a picture at all.</summary>
    public virtual bool HasIcon => true;

    /// <summary>Tells what brings the player to the next level.</summary>
    public abstract void TellSource(Text text, BattlePassDetail pass);

    /// <summary>The number on the sign of a level.</summary>
    public int SignOf(BattlePassDetail pass, int tier) => HasCountedSigns ? CountAt(pass, tier) : tier;

    /// <summary>The last level that is reached with such a count.</summary>
    /// <param name="most">No level is higher, unless this is 0.</param>
    public static int LevelAt(IReadOnlyList<BattlePassTierEntry> tiers, int count, int usualNeed, int most)
    {
        int reached = 0;
        long sum = 0;
        foreach (BattlePassTierEntry tier in tiers)
        {
            int needed = tier.xpRequired > 0 ? tier.xpRequired : usualNeed;
            sum += needed;
            if (needed < 1 || sum > count)
                break;
            reached = tier.tier;
        }
        return Limit(reached, most);
    }

    /// <inheritdoc cref="LevelAt"/>
    public static int Limit(int level, int most) => Math.Clamp(level, 0, most > 0 ? most : int.MaxValue);

    protected static int HighestOf(BattlePassDetail pass) => pass.maxLevel > 0 ? pass.maxLevel : pass.tiers.Count;
}
