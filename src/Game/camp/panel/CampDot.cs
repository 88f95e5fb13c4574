using Engine;

/// <summary>
/// A subject that works out whether something waits behind its door: once the camp is seen, and whenever that may have
/// changed meanwhile. Its tag stands in `camp-panel.xml`.
/// </summary>
public abstract class CampDot(CampPinTarget door) : Component
{
    public CampPinTarget Door => door;

    public virtual void Look() => Show(IsWaiting);

    protected virtual bool IsWaiting => false;

    protected void Show(bool isWaiting) => Game.Own<CampDots>().Set($"{door}", isWaiting);

    protected void Look(int count) => Look();

    protected void Look(string name) => Look();

    protected override void Enabled() => Look();
}
