/// <summary>A box full of gold that belongs to somebody else. What can be won lies in a <see cref="Chest"/>.</summary>
public sealed class TresureBox : GridFeature, IInteractable
{
    public void Interact(Player player) { }
}
