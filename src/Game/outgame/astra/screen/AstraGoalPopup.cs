using Engine;

/// <summary>Shows a gift that the player has just reached, until he takes it.</summary>
public sealed class AstraGoalPopup : Component
{
    /// <summary>
    /// At first no press counts: a player who is still tapping to buy levels would take the gift without seeing it.
    /// </summary>
    const float DeadSeconds = 0.35f;
    const float GrowSeconds = 0.3f,
        BudScale = 0.4f;

    public required Text itemName,
        stat;
    public required Image icon;
    public required Button tap;
    public required Box gift;

    double _opensAt;

    public bool IsTaken { get; private set; }

    public void Show(AstraRewardEntry reached)
    {
        itemName.WriteBy(reached.GetDisplayNameOrFallback);
        stat.WriteBy(reached.GetDescriptionOrFallback);
        icon.picture = reached.icon;
        IsTaken = false;
        _opensAt = Clock.RealTime + DeadSeconds;
        Object.IsOn = true;
        gift.Object.LocalScale = new(BudScale);
        gift.Object.ScaleTo(1, GrowSeconds).With(Ease.OutBack);
    }

    public void HandleGoalPopupClicked() => IsTaken |= Clock.IsRealOver(_opensAt);

    protected override void Created() => tap.Authored += HandleGoalPopupClicked;
}
