namespace Engine;

/// <summary>An element that answers to presses. What it doesn't handle climbs to the nearest parent that does.</summary>
public abstract class Touchable : Component
{
    /// <summary>A locked one still covers what lies behind it.</summary>
    public bool isPressable = true;

    public virtual bool TakesPresses => true;
    public virtual bool TakesDrags => false;

    /// <summary>Seconds until a press counts as held; 0 = never.</summary>
    public virtual float HoldSeconds => 0;

    public bool IsHeldDown { get; private set; }

    /// <summary>Neither it nor a group above it is locked.</summary>
    public bool CanBePressed
    {
        get
        {
            if (!isPressable || !IsActive) return false;
            for (SceneObject? at = Object; at is not null; at = at.Parent)
                if (at.Get<Group>() is { IsActive: true } group)
                {
                    if (group.isLocked) return false;
                    if (group.ignoresParents) break;
                }
            return true;
        }
    }

    protected virtual void PointerDown(Pointer pointer) { }

    /// <summary>Also when the press was taken away by a drag, or the element was switched off.</summary>
    protected virtual void PointerUp(Pointer pointer) { }

    protected virtual void Click(Pointer pointer) { }
    protected virtual void Hold(Pointer pointer) { }
    protected virtual void DragBegan(Pointer pointer) { }
    protected virtual void Drag(Pointer pointer) { }
    protected virtual void DragEnded(Pointer pointer) { }

    internal void MakePointerDown(Pointer pointer) { IsHeldDown = true; Tell(PointerDown, pointer); }
    internal void MakePointerUp(Pointer pointer) { IsHeldDown = false; Tell(PointerUp, pointer); }
    internal void MakeClick(Pointer pointer) => Tell(Click, pointer);
    internal void MakeHold(Pointer pointer) => Tell(Hold, pointer);
    internal void MakeDragBegan(Pointer pointer) => Tell(DragBegan, pointer);
    internal void MakeDrag(Pointer pointer) => Tell(Drag, pointer);
    internal void MakeDragEnded(Pointer pointer) => Tell(DragEnded, pointer);

    /// <summary>One button that fails must not end the game.</summary>
    void Tell(Action<Pointer> hook, Pointer pointer)
    {
        try { hook(pointer); }
        catch (Exception problem) { Report(hook.Method.Name, problem); }
    }
}
