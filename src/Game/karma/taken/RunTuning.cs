/// <summary>
/// What karma cards change in a run, beside the numbers of its hero (<see cref="HeroTuning"/>). Others read it in
/// <see cref="KarmaRuntimeModifiers.Tuning"/>.
/// </summary>
public sealed class RunTuning
{
    /// <summary>Complete lines of the board shine and count, but make nothing stronger.</summary>
    public bool BingoEffectsDisabled { get; set; }

    /// <summary>How many grades more than usual a complete line of that tag gives.</summary>
    public Dictionary<BlessTag, int> BingoTagEfficiencyBonuses { get; } = [];

    /// <summary>The board can be rearranged without an altar.</summary>
    public bool CanOpenBlessRearrangeAnywhere { get; set; }

    /// <summary>From 0 to 1: how often a step counts twice for blessings that wait for one.</summary>
    public float MovementEffectRetriggerChance { get; set; }

    /// <summary>Changes the damage of skills that strike up or down: 0.3 for three tenths more.</summary>
    public float DirectionalSkillDamageUpPercent { get; set; }

    /// <summary>Changes the damage of skills that strike to the side.</summary>
    public float DirectionalSkillDamageDownPercent { get; set; }

    /// <summary>The direction in which normal attacks hurt more just now.</summary>
    public Direction? EnforcedBasicAttackDirection { get; set; }
    public float EnforcedBasicAttackPercent { get; set; }

    /// <summary>The hero can't charge his skill.</summary>
    public bool IsActiveSkillBlocked { get; set; }

    /// <summary>A factor on the speed of all that heroes throw.</summary>
    public float PlayerProjectileSpeedMultiplier { get; set; } = 1;

    /// <summary>A factor on all prices of the merchant whom a run meets on its way.</summary>
    public float ZerizShopKarmaPriceMultiplier { get; set; } = 1;

    /// <summary>How many more pickaxes each use costs.</summary>
    public int PickaxeExtraCost { get; set; }

    /// <summary>From 0 to 1: how often a pickaxe lasts.</summary>
    public float PickaxeFreeChance { get; set; }

    // Only for others who build on the game: the hero's stats contain both already.
    public float OblivionBingoActionSpeedBonusPercent { get; set; }
    public int BlessingDestroyedAttackStacks { get; set; }
}
