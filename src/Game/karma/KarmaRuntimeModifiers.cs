using Engine;

/// <summary>
/// Numbers and switches by which karma cards change other parts of the game, and which they set back.
/// </summary>
public static class KarmaRuntimeModifiers
{
    /// <summary>Long enough for players to see that the effect happens a second time.</summary>
    const float MovementEffectRetriggerDelaySeconds = 0.15f;

    public static event Action<bool>? OnBlessRearrangeAccessChanged
    {
        add => Now.RearrangeAccessChanged += value;
        remove => Now.RearrangeAccessChanged -= value;
    }

    /// <summary>The hero has lost or refused a blessing. Not raised for those that use themselves up.</summary>
    public static event Action<BlessInstance>? OnBlessingRemoved
    {
        add => Now.BlessingRemoved += value;
        remove => Now.BlessingRemoved -= value;
    }

    /// <summary>How many blessings the hero has lost, where a card makes him stronger for each.</summary>
    public static int BlessingDestroyedAttackStacks => Now.LostBlessings;

    /// <summary>By how many grades each tag is raised. Tags without a bonus are missing.</summary>
    public static IReadOnlyDictionary<BlessTag, int> BingoTagEfficiencyBonuses => Now.TagBonuses;

    /// <summary>Complete lines of the board shine and count, but make nothing stronger.</summary>
    public static bool BingoEffectsDisabled
    {
        get => Now.IsBingoOff;
        set => Now.IsBingoOff = value;
    }

    /// <summary>The board can be rearranged without an altar.</summary>
    public static bool CanOpenBlessRearrangeAnywhere
    {
        get => Now.CanRearrange;
        set
        {
            if (Now.CanRearrange == value)
                return;
            Now.CanRearrange = value;
            Now.TellRearrangeAccess();
        }
    }

    /// <summary>From 0 to 1: how often a step counts twice for blessings that wait for one.</summary>
    public static float MovementEffectRetriggerChance
    {
        get => Now.RetriggerChance;
        set => Now.RetriggerChance = value;
    }

    /// <summary>Changes the damage of skills that strike up or down: 0.3 for three tenths more.</summary>
    public static float DirectionalSkillDamageUpPercent
    {
        get => Now.SkillUpright;
        set => Now.SkillUpright = value;
    }

    /// <summary>Changes the damage of skills that strike to the side.</summary>
    public static float DirectionalSkillDamageDownPercent
    {
        get => Now.SkillSideways;
        set => Now.SkillSideways = value;
    }

    /// <summary>
    /// How much faster the hero is for lines of blessings that match everything. Only for display: his stats already
    /// contain it.
    /// </summary>
    public static float OblivionBingoActionSpeedBonusPercent
    {
        get => Now.OblivionSpeed;
        set => Now.OblivionSpeed = value;
    }

    /// <summary>The direction in which normal attacks hurt more just now.</summary>
    public static Direction? EnforcedBasicAttackDirection
    {
        get => Now.BetterWay;
        set => Now.BetterWay = value;
    }
    public static float EnforcedBasicAttackPercent
    {
        get => Now.BetterWayBonus;
        set => Now.BetterWayBonus = value;
    }

    static Changes Now => Game.Own<Changes>();

    public static void SetBlessingDestroyedAttackStacks(int stacks) => Now.LostBlessings = Math.Max(0, stacks);

    /// <summary>How many grades more than usual a complete line of that tag gives.</summary>
    public static int GetBingoTagEfficiencyBonus(BlessTag tag) =>
        BingoEffectsDisabled ? 0 : Now.TagBonuses.GetValueOrDefault(tag);

    public static void AddBingoTagEfficiencyBonus(BlessTag tag, int amount)
    {
        if (tag is BlessTag.Oblivion or BlessTag.Joker)
            return;
        int bonus = Now.TagBonuses.GetValueOrDefault(tag) + amount;
        if (bonus > 0)
            Now.TagBonuses[tag] = bonus;
        else
            Now.TagBonuses.Remove(tag);
    }

    public static float GetDirectionalSkillDamageMultiplier(Direction attackDir) =>
        attackDir switch
        {
            Direction.Up or Direction.Down => 1 + DirectionalSkillDamageUpPercent,
            Direction.Left or Direction.Right => 1 + DirectionalSkillDamageDownPercent,
            _ => 1,
        };

    public static float GetDirectionalBasicAttackMultiplier(Direction attackDir) =>
        attackDir == EnforcedBasicAttackDirection ? 1 + Math.Max(0, EnforcedBasicAttackPercent) : 1;

    public static bool ShouldRetriggerMovementEffect() =>
        MovementEffectRetriggerChance > 0 && Game.Of<IChance>().NextDouble() < MovementEffectRetriggerChance;

    /// <summary>Lets chance decide whether an effect of a step happens once more, a moment later.</summary>
    public static void TryRetriggerAfterMovementEffect(Action fireAgain)
    {
        if (ShouldRetriggerMovementEffect())
            GameManager.Instance.After(MovementEffectRetriggerDelaySeconds, fireAgain);
    }

    public static void NotifyBlessingRemoved(BlessInstance? removed)
    {
        if (removed is not null)
            Now.TellRemoved(removed);
    }

    /// <summary>
    /// Sets everything back to what it is without cards. Listeners stay, since screens live longer than a hero.
    /// </summary>
    public static void Reset()
    {
        SetBlessingDestroyedAttackStacks(0);
        Now.TagBonuses.Clear();
        BingoEffectsDisabled = CanOpenBlessRearrangeAnywhere = false;
        MovementEffectRetriggerChance =
            DirectionalSkillDamageUpPercent =
            DirectionalSkillDamageDownPercent =
            OblivionBingoActionSpeedBonusPercent =
            EnforcedBasicAttackPercent =
                0;
        EnforcedBasicAttackDirection = null;
    }

    /// <summary>The values above. Each game has its own, so they can't be static.</summary>
    sealed class Changes
    {
        public event Action<bool>? RearrangeAccessChanged;
        public event Action<BlessInstance>? BlessingRemoved;

        public int LostBlessings { get; set; }
        public Dictionary<BlessTag, int> TagBonuses { get; } = [];
        public bool IsBingoOff { get; set; }
        public bool CanRearrange { get; set; }
        public float RetriggerChance { get; set; }
        public float SkillUpright { get; set; }
        public float SkillSideways { get; set; }
        public float OblivionSpeed { get; set; }
        public Direction? BetterWay { get; set; }
        public float BetterWayBonus { get; set; }

        public void TellRearrangeAccess() => RearrangeAccessChanged?.Invoke(CanRearrange);

        public void TellRemoved(BlessInstance removed) => BlessingRemoved?.Invoke(removed);
    }
}
