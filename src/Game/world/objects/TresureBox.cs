/// <summary>
/// A box of gold that only decorates a room: it can't be opened. The hero's rewards are in a <see cref="Chest"/>.
/// </summary>
public sealed class TresureBox : GridFeature, IInteractable
{
    public void Interact(Player player) => Sturdy.Of(this)?.Try(Object.Position);
}
