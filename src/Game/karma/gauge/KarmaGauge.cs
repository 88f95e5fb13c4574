/// <summary>Fills with what the hero does in a run. Each time it is full the run reaches another karma level.</summary>
public sealed class KarmaGauge(KarmaManager karma)
{
    const float BelowTheNextLevel = 0.0001f,
        MostShown = 0.985f;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    static float Share => GameManager.Instance.Mode?.KarmaShare ?? 1;

    public int Level => Save.Runtime.karmaLevelPoints;
    public float Points => Save.Runtime.karmaGaugePoints;

    /// <summary>From 0 to 1. Just below a level it doesn't look full yet.</summary>
    public float Fraction
    {
        get
        {
            // The gauge is shown before the hero is there, whose arrival would otherwise mend old saves.
            Convert();
            float needed = NeededAt(Level);
            return needed <= 0 ? 0
                : Points >= needed ? 1
                : Math.Clamp(Points / needed, 0, MostShown);
        }
    }

    /// <summary>The points that lead from that level to the next one.</summary>
    public float NeededAt(int level)
    {
        const int TaughtStep = 10;
        if (Save.CurrentStage == StageType.Tutorial)
            return TaughtStep * (level + 1);
        return karma.gradeTable is { IsValid: true } table
            ? table.GetRequirement(level)
            : karma.levelSettings?.GetRequiredXpForLevel(level) ?? 1;
    }

    /// <summary>Adds points. Each level that is reached brings a choice of cards.</summary>
    public void Add(float amount, bool save, bool emitEvent)
    {
        if (amount <= 0 || !CanGrow)
            return;
        SaveLoadDataManager.RunRuntime run = Save.Runtime;
        Convert();
        float gained = amount * (1 + Bonus) * Share;
        run.karmaGaugePoints += gained;
        while (NeededAt(run.karmaLevelPoints) is > 0 and var needed && run.karmaGaugePoints >= needed)
        {
            run.karmaGaugePoints -= needed;
            run.karmaLevelPoints++;
            karma.Choices.Owe(run.karmaLevelPoints);
        }
        Settle(save, emitEvent);
        karma.Choices.Resume();
    }

    /// <summary>Gives back levels, or gives them to developers. They bring no cards.</summary>
    public void AddLevels(int amount, bool save, bool emitEvent)
    {
        if (amount <= 0)
            return;
        Save.Runtime.karmaLevelPoints += amount;
        Settle(save: false, emitEvent);
        if (!save)
            return;
        Keep();
        Save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    /// <summary>False, and nothing is spent, when there are fewer.</summary>
    public bool TrySpend(int amount, bool save, bool emitEvent)
    {
        if (amount <= 0)
            return true;
        SaveLoadDataManager.RunRuntime run = Save.Runtime;
        if (run.karmaLevelPoints < amount)
            return false;
        run.karmaLevelPoints -= amount;
        Settle(save, emitEvent);
        Keep();
        return true;
    }

    /// <summary>Takes away all levels and points, also from the save.</summary>
    public void Empty()
    {
        Save.Runtime.karmaGaugePoints = 0;
        Save.Runtime.karmaLevelPoints = 0;
        Save.ActiveRun.runtimeKarmaPoints = 0;
        karma.NotifyKarmaChanged();
    }

    /// <summary>Writes level and points into the save, since nothing else does that in the camp.</summary>
    public void Keep()
    {
        Save.ActiveRun.runtimeKarmaPoints = Level;
        Save.ActiveRun.runtimeKarmaGaugePoints = Points;
    }

    /// <summary>Brings level and points within their bounds.</summary>
    public void Settle(bool save, bool emitEvent)
    {
        SaveLoadDataManager.RunRuntime run = Save.Runtime;
        Convert();
        run.karmaLevelPoints = Math.Max(0, run.karmaLevelPoints);
        float needed = NeededAt(run.karmaLevelPoints);
        run.karmaGaugePoints = Math.Clamp(
            run.karmaGaugePoints,
            0,
            needed > 0 ? needed - BelowTheNextLevel : karma.maxKarmaPoints
        );
        if (emitEvent)
            karma.NotifyKarmaChanged();
        if (save)
            Save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    /// <summary>False in the camp, in the hidden mine, in modes without karma, and for a hero who has fallen.</summary>
    static bool CanGrow =>
        !StageManager.Instance.IsInCampMode
        && Save.CurrentStage is not (StageType.Camp or StageType.StoneDaily)
        && Share > 0
        && GameManager.Instance.ActivePlayer is not { CurrentHp: < 1 };

    float Bonus =>
        karma.Cards.KarmaBonus
        + AstraManager.Instance.GetKarmaGainBonusFraction()
        + StoneManager.Instance.GetEquippedKarmaGainBonusFraction()
        + (StageManager.Instance.Settings.OfRun?.karmaGainBonusFraction ?? 0);

    /// <summary>
    /// Mends saves of earlier versions, whose gauge holds all points of the run, not only those since the last level.
    /// </summary>
    void Convert()
    {
        ActiveRunData kept = Save.ActiveRun;
        if (kept.runtimeKarmaGaugeIsOfLevel)
            return;
        SaveLoadDataManager.RunRuntime run = Save.Runtime;
        kept.runtimeKarmaGaugeIsOfLevel = true;
        // Players can write any number into the file.
        const int MostLevels = 1000;
        int levels = Math.Min(run.karmaLevelPoints, MostLevels);
        float reached = 0;
        for (int level = 0; level < levels; level++)
            reached += Math.Max(0, NeededAt(level));
        if (run.karmaGaugePoints >= reached)
            run.karmaGaugePoints -= reached;
        if (NeededAt(Math.Max(0, run.karmaLevelPoints)) is > 0 and var next)
            run.karmaGaugePoints = Math.Min(run.karmaGaugePoints, next);
    }
}
