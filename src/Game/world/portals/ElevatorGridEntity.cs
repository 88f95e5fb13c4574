/// <summary>Stands on the cell of a shut gate, so that nobody and nothing else does.</summary>
public sealed class ElevatorGridEntity : GridFeature, IInteractable
{
    public override BreakType FeatureBreakType => BreakType.Interact;

    public void Interact(Player player) => Object.GetInParents<Portal>()?.Interact(player);

    public void DespawnSelf() => Vanish();
}
