using Engine;

/// <summary>What the karma of a run changes elsewhere. The cards set it and take it back.</summary>
public static class KarmaRuntimeModifiers
{
    /// <summary>Complete lines of the board shine and count, but make nothing stronger.</summary>
    public static bool BingoEffectsDisabled
    {
        get => Game.Find<Changes>() is { BingoEffectsDisabled: true };
        set => Game.Own<Changes>().BingoEffectsDisabled = value;
    }

    /// <summary>The board can be rearranged without an altar.</summary>
    public static bool CanOpenBlessRearrangeAnywhere
    {
        get => Game.Find<Changes>() is { CanOpenBlessRearrangeAnywhere: true };
        set
        {
            Game.Own<Changes>().CanOpenBlessRearrangeAnywhere = value;
            Game.Own<Changes>().TellRearrangeAccess();
        }
    }

    public static event Action? OnBlessRearrangeAccessChanged
    {
        add => Game.Own<Changes>().RearrangeAccessChanged += value;
        remove => Game.Own<Changes>().RearrangeAccessChanged -= value;
    }

    /// <summary>How many grades a complete line gives for that tag beside the usual one.</summary>
    public static int GetBingoTagEfficiencyBonus(BlessTag tag) => BingoEffectsDisabled ? 0 : Game.Find<Changes>()?.BingoTagEfficiency[(int)tag] ?? 0;

    public static void AddBingoTagEfficiencyBonus(BlessTag tag, int amount)
    {
        if (tag is BlessTag.Oblivion or BlessTag.Joker) return;
        int[] efficiency = Game.Own<Changes>().BingoTagEfficiency;
        efficiency[(int)tag] = Math.Max(0, efficiency[(int)tag] + amount);
    }

    public static float GetDirectionalSkillDamageMultiplier(Direction direction) => 1;
    public static float GetDirectionalBasicAttackMultiplier(Direction direction) => 1;

    /// <summary>What a step has set off may happen once more. No card does that yet.</summary>
    public static void TryRetriggerAfterMovementEffect(Action? fireAgain) { }

    sealed class Changes
    {
        public bool BingoEffectsDisabled { get; set; }
        public bool CanOpenBlessRearrangeAnywhere { get; set; }
        public event Action? RearrangeAccessChanged;
        public void TellRearrangeAccess() => RearrangeAccessChanged?.Invoke();
        public int[] BingoTagEfficiency { get; } = new int[Enum.GetValues<BlessTag>().Length];
    }
}
