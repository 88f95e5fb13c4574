/// <summary>It stands there and looks precious, but can't be opened.</summary>
public sealed class TresureBox : GridFeature, IInteractable
{
    public void Interact(Player player) { }
}
