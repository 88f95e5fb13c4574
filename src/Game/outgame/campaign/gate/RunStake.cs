using Engine;

/// <summary>Lets the player pay several times the price of a run, for as many times the reward.</summary>
public sealed class RunStake : Component
{
    const float PaleAlpha = 0.3f;
    const string StageNeeded = "UI_ReqStageClear_Info",
        MembershipNeeded = "UI_ReqMembership_Info";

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

    public int Multiplier => Chosen.times;
    public bool IsUnlocked => Stakes.IsOpen(Chosen);

    Stake Chosen => Stakes.All[_chosen];

    public void Reset() => _chosen = 0;

    /// <returns>False when there is nothing more that way.</returns>
    public bool Raise(int by)
    {
        int before = _chosen;
        _chosen = Math.Clamp(_chosen + by, 0, Stakes.All.Count - 1);
        return _chosen != before;
    }

    public void Show()
    {
        times.Value = $"x{Multiplier}";
        ShowWay(less, _chosen > 0);
        ShowWay(more, _chosen < Stakes.All.Count - 1);
        locked.Object.IsOn = !IsUnlocked;
        ShowTwice(Stakes.For(2));
        requireX2Text.Object.IsOn = !IsUnlocked && !Chosen.isForMembers;
        requireX4Text.Object.IsOn = !IsUnlocked && Chosen.isForMembers;
        int stage = Chosen.fromStage;
        requireX2Text.Show(StageNeeded, stage);
        // A cleared stage isn't named any more, or the player would think that it is still missing.
        if (namesStage && !Stakes.HasReachedStage(Chosen))
            requireX4Text.WriteBy(() =>
                $"{Game.Of<Texts>().Format(StageNeeded, stage)}\n{Game.Of<Texts>().Get(MembershipNeeded)}"
            );
        else
            requireX4Text.Show(MembershipNeeded);
    }

    /// <summary>An arrow that leads nowhere is pale.</summary>
    internal static void ShowArrow(Button arrow, bool isOpen)
    {
        arrow.isPressable = isOpen;
        arrow.Object.Need<Image>().tint = Color.White.WithAlpha(isOpen ? 1 : PaleAlpha);
    }

    void ShowTwice(Stake two)
    {
        twice.Object.IsOn = Multiplier == 1;
        if (Stakes.IsOpen(two))
            twice.Show("entry.twice", RunEntry.PriceOf(2));
        else
            twice.WriteBy(() => $"x2 <sprite=icons/lock> {Game.Of<Texts>().Format(StageNeeded, two.fromStage)}");
    }

    void ShowWay(Button arrow, bool isOpen)
    {
        if (hidesArrows)
            arrow.Object.IsOn = isOpen;
        else
            ShowArrow(arrow, isOpen);
    }
}
