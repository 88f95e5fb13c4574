/// <summary>A box full of gold that only stands there. What can be won lies in a <see cref="Chest"/>.</summary>
public sealed class TresureBox : GridFeature, IInteractable
{
    public void Interact(Player player) { }
}
