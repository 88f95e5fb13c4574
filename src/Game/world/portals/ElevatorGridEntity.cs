/// <summary>Stands on the cell of a shut gate, so that nobody and nothing else does.</summary>
public sealed class ElevatorGridEntity : GridFeature, IInteractable
{
    ElevatorPortal? _owner;

    public override BreakType FeatureBreakType => BreakType.Interact;

    /// <summary>Places it for a gate that opens when the hero touches it.</summary>
    public bool ElevatorInitialize(Grid? cell, ElevatorPortal owner)
    {
        _owner = owner;
        return Initialize(cell);
    }

    public void Interact(Player player)
    {
        if (_owner is { IsAlive: true, IsOpen: false } gate)
            gate.SetGateState(true, immediate: false);
        else
            Object.GetInParents<Portal>()?.Interact(player);
    }

    public void DespawnSelf() => Vanish();
}
