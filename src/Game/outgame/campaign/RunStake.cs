using Engine;
using Entry = DungeonEntryUiDataProvider;

/// <summary>Lets the player pay two or four times the price of a run, for as many times the reward.</summary>
public sealed class RunStake : Component
{
    const float PaleAlpha = 0.3f;

    static readonly IReadOnlyList<int> _multipliers = [1, 2, 4];

    public required Text times,
        requireX2Text,
        requireX4Text;
    public required Button less,
        more;

    /// <summary>As long as the stake is the lowest: what the double one costs, or which stage unlocks it.</summary>
    public required Text twice;

    /// <summary>Lies over a multiplier that is still locked.</summary>
    public required Box locked;

    /// <summary>Hides arrows that lead nowhere, rather than showing them pale.</summary>
    public bool hidesArrows;

    /// <summary>Also names the stage that has to be cleared for the highest multiplier.</summary>
    public bool namesStage;

    int _chosen;

    /// <summary>The stage that has to be cleared before the player may raise the stake.</summary>
    static int FirstStage => UserCurrencyManager.Rules.stamina.multipliersFromStage;

    public int Multiplier => _multipliers[_chosen];
    public bool IsUnlocked => Entry.IsUnlocked(Multiplier);

    public void Reset() => _chosen = 0;

    /// <returns>False when there is nothing more that way.</returns>
    public bool Raise(int by)
    {
        int before = _chosen;
        _chosen = Math.Clamp(_chosen + by, 0, _multipliers.Count - 1);
        return _chosen != before;
    }

    public void Show()
    {
        times.Value = $"x{Multiplier}";
        ShowWay(less, _chosen > 0);
        ShowWay(more, _chosen < _multipliers.Count - 1);
        locked.Object.IsOn = !IsUnlocked;
        twice.Object.IsOn = Multiplier == 1;
        if (Entry.IsUnlocked(2))
            twice.Show("entry.twice", Entry.GetSatietyCost(2));
        else
            twice.WriteBy(static () => $"x2 <sprite=icons/lock> {Entry.GetLocalizedReqStageClearLine(FirstStage)}");
        requireX2Text.Object.IsOn = !IsUnlocked && Multiplier == 2;
        requireX4Text.Object.IsOn = !IsUnlocked && Multiplier == 4;
        requireX2Text.WriteBy(static () => Entry.GetLocalizedReqStageClearLine(FirstStage));
        // A cleared stage isn't named any more, or the player would think that it is still missing.
        if (namesStage && !Entry.IsNormalStage3ClearedForEntryMultiplier())
            requireX4Text.WriteBy(static () =>
                $"{Entry.GetLocalizedReqStageClearLine(FirstStage)}\n{Entry.GetLocalizedReqMembershipLine()}"
            );
        else
            requireX4Text.WriteBy(Entry.GetLocalizedReqMembershipLine);
    }

    /// <summary>An arrow that leads nowhere is pale.</summary>
    internal static void ShowArrow(Button arrow, bool isOpen)
    {
        arrow.isPressable = isOpen;
        arrow.Object.Need<Image>().tint = Color.White.WithAlpha(isOpen ? 1 : PaleAlpha);
    }

    void ShowWay(Button arrow, bool isOpen)
    {
        if (hidesArrows)
            arrow.Object.IsOn = isOpen;
        else
            ShowArrow(arrow, isOpen);
    }
}
