using Engine;

/// <summary>A chest on its cell. What it holds, and what it costs, its controller knows.</summary>
public sealed class Chest : GridFeature, IInteractable
{
    public ChestType chestType;

    /// <summary>The first one below the chest, unless the file names another.</summary>
    public Animator? animator;

    /// <summary>Flies out with the lid.</summary>
    public SceneObject? burst;

    ChestController? _chestController;

    public ChestType Type => chestType;

    public override bool Initialize(Grid? newGrid)
    {
        bool isPlaced = base.Initialize(newGrid);
        _chestController = Object.Get<ChestController>();
        _chestController?.ResetOpenStateForPlacement();
        _chestController?.SyncVisualFromRoomSave();
        return isPlaced;
    }

    public void Interact(Player player) => _chestController?.Interact(player);

    public void PlayOpenAnimation()
    {
        animator?.SetTrigger("Open");
        burst?.IsOn = true;
    }

    protected override void Created()
    {
        base.Created();
        animator ??= Object.GetInChildren<Animator>(alsoInactive: true);
    }

    /// <summary>At once, for a room that is built again.</summary>
    public void Show(bool isOpen)
    {
        if (animator is { IsActive: true })
            animator.Play(isOpen ? "Opened" : "Closed");
        if (!isOpen)
            burst?.IsOn = false;
    }
}

public enum ChestType
{
    Normal = 0,
    Gold = 1,

    /// <summary>Asks for no key.</summary>
    Special = 2,
}
