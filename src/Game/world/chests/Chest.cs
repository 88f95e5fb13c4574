using Engine;

/// <summary>A chest on its cell. What it holds, and what it costs, its controller knows.</summary>
public sealed class Chest : GridFeature, IInteractable
{
    public ChestType chestType;

    public required Animator animator;

    /// <summary>Flies out with the lid.</summary>
    public required SceneObject burst;

    public ChestType Type => chestType;
    ChestController Controller => Object.Need<ChestController>();

    public override bool Initialize(Grid? newGrid)
    {
        bool isPlaced = base.Initialize(newGrid);
        Controller.ResetOpenStateForPlacement();
        Controller.SyncVisualFromRoomSave();
        return isPlaced;
    }

    public void Interact(Player player) => Controller.Interact(player);

    public void PlayOpenAnimation()
    {
        animator.SetTrigger("Open");
        burst.IsOn = true;
    }

    /// <summary>Shows the chest open or closed at once, for a room that is built again.</summary>
    public void Show(bool isOpen)
    {
        if (animator.IsActive)
            animator.Play(isOpen ? "Opened" : "Closed");
        if (!isOpen)
            burst.IsOn = false;
    }
}

public enum ChestType
{
    Normal = 0,
    Gold = 1,

    /// <summary>Asks for no key.</summary>
    Special = 2,
}
