/// <summary>From one cell to the next: taken at the start, left at half time, entered at the end.</summary>
public abstract partial class Character
{
    public SortingOrder SortOrder = SortingOrder.UnderFeature;

    public virtual void StartMoveToGrid(Grid newGrid) { }
    public virtual void ReleasePreviousGrid() { }
    public virtual void CompleteMoveToGrid(Grid newGrid) { }

    /// <summary>All three at once.</summary>
    public virtual void TeleportToGrid(Grid? newGrid) { }

    public virtual void UpdateSortingOrder() { }
}
