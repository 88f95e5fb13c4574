/// <summary>Keeps the cell of a shut gate free. One that has an owner opens it when it is tapped.</summary>
public sealed class ElevatorGridEntity : GridFeature, IInteractable
{
    ElevatorPortal? _owner;

    public override BreakType FeatureBreakType => BreakType.Interact;

    public bool ElevatorInitialize(Grid? cell, ElevatorPortal owner)
    {
        _owner = owner;
        return Initialize(cell);
    }

    public void Interact(Player player)
    {
        if (_owner is { IsAlive: true, IsOpen: false } gate) gate.SetGateState(true, immediate: false);
        else Object.GetInParents<Portal>()?.Interact(player);
    }

    /// <summary>Without breaking.</summary>
    public void DespawnSelf()
    {
        GridClear();
        isHittable = false;
        Object.Destroy();
    }
}
