using System.Runtime.CompilerServices;

/// <summary>
/// Members that the game itself doesn't use, but others who build on it may. Each value that is set here counts in the
/// name of its member until it is set again, or until the run ends.
/// </summary>
public static partial class KarmaRuntimeModifiers
{
    public static bool BingoEffectsDisabled
    {
        get => Tuning.BingoEffectsDisabled;
        set => Set(run => run.BingoEffectsDisabled = value);
    }

    public static bool CanOpenBlessRearrangeAnywhere
    {
        get => Tuning.CanOpenBlessRearrangeAnywhere;
        set => Set(run => run.CanOpenBlessRearrangeAnywhere = value);
    }

    public static float MovementEffectRetriggerChance
    {
        get => Tuning.MovementEffectRetriggerChance;
        set => Set(run => run.MovementEffectRetriggerChance = value);
    }

    public static float DirectionalSkillDamageUpPercent
    {
        get => Tuning.DirectionalSkillDamageUpPercent;
        set => Set(run => run.DirectionalSkillDamageUpPercent = value);
    }

    public static float DirectionalSkillDamageDownPercent
    {
        get => Tuning.DirectionalSkillDamageDownPercent;
        set => Set(run => run.DirectionalSkillDamageDownPercent = value);
    }

    public static float OblivionBingoActionSpeedBonusPercent
    {
        get => Tuning.OblivionBingoActionSpeedBonusPercent;
        set => Set(run => run.OblivionBingoActionSpeedBonusPercent = value);
    }

    public static Direction? EnforcedBasicAttackDirection
    {
        get => Tuning.EnforcedBasicAttackDirection;
        set => Set(run => run.EnforcedBasicAttackDirection = value);
    }

    public static float EnforcedBasicAttackPercent
    {
        get => Tuning.EnforcedBasicAttackPercent;
        set => Set(run => run.EnforcedBasicAttackPercent = value);
    }

    public static int BlessingDestroyedAttackStacks => Tuning.BlessingDestroyedAttackStacks;

    public static IReadOnlyDictionary<BlessTag, int> BingoTagEfficiencyBonuses => Tuning.BingoTagEfficiencyBonuses;

    public static void SetBlessingDestroyedAttackStacks(int stacks) =>
        Set(run => run.BlessingDestroyedAttackStacks = Math.Max(0, stacks));

    /// <summary>Blessings that match everything have no tag of their own, so nothing raises them.</summary>
    public static void AddBingoTagEfficiencyBonus(BlessTag tag, int amount)
    {
        if (tag is BlessTag.Oblivion or BlessTag.Joker)
            return;
        int sum = Tuning.BingoTagEfficiencyBonuses.GetValueOrDefault(tag) + amount;
        string source = $"{nameof(AddBingoTagEfficiencyBonus)} {tag}";
        if (sum > 0)
            Tune(source, run => run.BingoTagEfficiencyBonuses[tag] = sum);
        else
            Tune(source, run => run.BingoTagEfficiencyBonuses.Remove(tag));
    }

    static void Set(Action<RunTuning> change, [CallerMemberName] string member = "") => Tune(member, change);
}
