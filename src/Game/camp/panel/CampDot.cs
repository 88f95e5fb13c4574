using Engine;

/// <summary>
/// Finds out whether something waits behind a door of the camp: when the camp is shown, and whenever that may have
/// changed. Each subject has a dot of its own, whose tag stands in `camp-panel.xml`.
/// </summary>
public abstract class CampDot(CampPinTarget door) : Component
{
    public CampPinTarget Door => door;

    public virtual void Look() => Show(IsWaiting);

    protected virtual bool IsWaiting => false;

    protected void Show(bool isWaiting) => Game.Own<CampDots>().Set($"{door}", isWaiting);

    // These can subscribe to events that tell a number or a name.

    protected void Look(int count) => Look();

    protected void Look(string name) => Look();

    protected override void Enabled() => Look();
}
