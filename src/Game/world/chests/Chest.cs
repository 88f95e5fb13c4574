using Engine;

/// <summary>The body of a chest on its cell. Its <see cref="ChestController"/> knows what it holds and costs.</summary>
public sealed class Chest : GridFeature, IInteractable
{
    public ChestType chestType;

    public required Animator animator;

    /// <summary>Plays when the lid opens.</summary>
    public required SceneObject burst;

    /// <summary>Seen until it is opened.</summary>
    public required SceneObject glint;

    /// <summary>Seen for as long as it asks for a key.</summary>
    public required SceneObject price;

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
        glint.IsOn = price.IsOn = false;
    }

    /// <summary>Shows the chest open or closed at once, for a room that is built again.</summary>
    public void Show(bool isOpen, bool isLocked)
    {
        animator.Play(isOpen ? "Opened" : "Closed");
        glint.IsOn = !isOpen;
        price.IsOn = isLocked;
        if (!isOpen)
            burst.IsOn = false;
    }
}

public enum ChestType
{
    Normal = 0,
    Gold = 1,

    /// <summary>Costs no key.</summary>
    Special = 2,
}
