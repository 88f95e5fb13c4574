using Engine;

/// <summary>What karma cards have made of the rules of a run, and how the rest of the game asks for it.</summary>
public static partial class KarmaRuntimeModifiers
{
    /// <summary>Long enough for players to see that the effect happens a second time.</summary>
    const float MovementEffectRetriggerDelaySeconds = 0.15f;

    public static event Action<bool>? OnBlessRearrangeAccessChanged
    {
        add => Here.RearrangeAccessChanged += value;
        remove => Here.RearrangeAccessChanged -= value;
    }

    /// <summary>The hero has lost or refused a blessing. Not raised for those that use themselves up.</summary>
    public static event Action<BlessInstance>? OnBlessingRemoved
    {
        add => Here.BlessingRemoved += value;
        remove => Here.BlessingRemoved -= value;
    }

    /// <summary>Only to be read.</summary>
    public static RunTuning Tuning => Here.Tuned.Now;

    static State Here => Game.Own<State>();

    /// <summary>Changes rules of the run, in place of what the source had changed there before.</summary>
    public static void Tune(object source, Action<RunTuning> change) => Here.Change(tuned => tuned.Set(source, change));

    /// <summary>Takes back what the source has changed.</summary>
    public static void Release(object source) => Here.Change(tuned => tuned.Remove(source));

    /// <summary>
    /// Sets everything back to what it is without cards. Listeners stay, since screens live longer than a hero.
    /// </summary>
    public static void Reset() => Here.Change(static tuned => tuned.Clear());

    /// <summary>How many grades more than usual a complete line of that tag gives.</summary>
    public static int GetBingoTagEfficiencyBonus(BlessTag tag) =>
        Tuning.BingoEffectsDisabled ? 0 : Tuning.BingoTagEfficiencyBonuses.GetValueOrDefault(tag);

    public static float GetDirectionalSkillDamageMultiplier(Direction attackDir) =>
        attackDir switch
        {
            Direction.Up or Direction.Down => 1 + Tuning.DirectionalSkillDamageUpPercent,
            Direction.Left or Direction.Right => 1 + Tuning.DirectionalSkillDamageDownPercent,
            _ => 1,
        };

    public static float GetDirectionalBasicAttackMultiplier(Direction attackDir) =>
        attackDir == Tuning.EnforcedBasicAttackDirection ? 1 + Math.Max(0, Tuning.EnforcedBasicAttackPercent) : 1;

    public static bool ShouldRetriggerMovementEffect() =>
        Tuning.MovementEffectRetriggerChance is > 0 and var chance && Game.Of<IChance>().NextDouble() < chance;

    /// <summary>Lets chance decide whether an effect of a step happens once more, a moment later.</summary>
    public static void TryRetriggerAfterMovementEffect(Action fireAgain)
    {
        if (ShouldRetriggerMovementEffect())
            GameManager.Instance.After(MovementEffectRetriggerDelaySeconds, fireAgain);
    }

    public static void NotifyBlessingRemoved(BlessInstance? removed)
    {
        if (removed is not null)
            Here.TellRemoved(removed);
    }

    /// <summary>Each game has its own, so it can't be static.</summary>
    sealed class State
    {
        public event Action<bool>? RearrangeAccessChanged;
        public event Action<BlessInstance>? BlessingRemoved;

        public Tuned<RunTuning> Tuned { get; } = new();

        public void Change(Action<Tuned<RunTuning>> change)
        {
            bool before = Tuned.Now.CanOpenBlessRearrangeAnywhere;
            change(Tuned);
            if (Tuned.Now.CanOpenBlessRearrangeAnywhere is var now && now != before)
                RearrangeAccessChanged?.Invoke(now);
        }

        public void TellRemoved(BlessInstance removed) => BlessingRemoved?.Invoke(removed);
    }
}
