using System.Numerics;

namespace Engine;

/// <summary>
/// An element that answers to presses. What it doesn't handle climbs to the nearest parent that does.
/// </summary>
public abstract class Touchable : Component
{
    /// <summary>A locked one still covers what lies behind it.</summary>
    public bool isPressable = true;

    /// <summary>Keys and controllers skip it, because another element near it does the same.</summary>
    public bool keysPass;

    public virtual bool TakesPresses => true;

    /// <summary>The element can be pressed while its canvas is hidden, since play goes on without the canvas.</summary>
    public virtual bool WorksHidden => false;

    /// <summary>Seconds until a press counts as held; 0 = never.</summary>
    public virtual float HoldSeconds => 0;

    /// <summary>
    /// Seconds until a press that stays where it is begins a drag, whatever its direction; 0 = never.
    /// </summary>
    public virtual float PickUpSeconds => 0;

    /// <summary>A press lies on it: letting go now would be a click.</summary>
    public bool IsHeldDown { get; internal set; }

    /// <summary>Neither the element nor a group above it is locked.</summary>
    public bool CanBePressed
    {
        get
        {
            if (!isPressable || !IsActive)
                return false;
            for (SceneObject? at = Object; at is not null; at = at.Parent)
                if (at.Get<Group>() is { IsActive: true } group)
                {
                    if (group.isLocked)
                        return false;
                    if (group.ignoresParents)
                        break;
                }
            return true;
        }
    }

    private protected Box Box => Object.Need<Box>();

    /// <summary>Whether a press at this point would reach the element.</summary>
    public bool IsInReachAt(Vector2 point) => Pressed(Game.Screens.Under(point)) == this;

    /// <summary>
    /// Asked when a press begins to move, the innermost element first. So a list scrolls under cells that are carried
    /// sideways.
    /// </summary>
    public virtual bool TakesDrag(Vector2 way) => false;

    protected virtual void PointerDown(Pointer pointer) { }

    /// <summary>Called also when a drag took the press away, or the element is being switched off.</summary>
    protected virtual void PointerUp(Pointer pointer) { }

    /// <summary>The press has wandered off the element; letting go there is no click.</summary>
    protected virtual void PointerLeft(Pointer pointer) { }

    protected virtual void Click(Pointer pointer) { }

    protected virtual void Hold(Pointer pointer) { }

    protected virtual void DragBegan(Pointer pointer) { }

    protected virtual void Drag(Pointer pointer) { }

    /// <summary>Something was dropped only if <see cref="Pointer.WasLost"/> is false.</summary>
    protected virtual void DragEnded(Pointer pointer) { }

    /// <summary>Notches, y upwards. False leaves them to the nearest element above this one.</summary>
    protected virtual bool Wheel(Vector2 notches) => false;

    internal void MakePointerDown(Pointer pointer)
    {
        IsHeldDown = true;
        Tell(PointerDown, pointer);
    }

    internal void MakePointerUp(Pointer pointer)
    {
        IsHeldDown = false;
        Tell(PointerUp, pointer);
    }

    internal void MakePointerLeft(Pointer pointer) => Tell(PointerLeft, pointer);

    internal void MakeClick(Pointer pointer) => Tell(Click, pointer);

    internal void MakeHold(Pointer pointer) => Tell(Hold, pointer);

    internal void MakeDragBegan(Pointer pointer) => Tell(DragBegan, pointer);

    internal void MakeDrag(Pointer pointer) => Tell(Drag, pointer);

    internal void MakeDragEnded(Pointer pointer) => Tell(DragEnded, pointer);

    internal override void MakeDisabled()
    {
        if (IsActive)
            Game.Screens.LetGo(this);
        base.MakeDisabled();
    }

    /// <summary>The nearest element that takes presses. If that one is locked, nobody gets the press.</summary>
    internal static Touchable? Pressed(SceneObject? from) =>
        Climb(from, 0, static (element, _) => element.TakesPresses) is { CanBePressed: true } found ? found : null;

    internal static Touchable? Dragged(SceneObject? from, Vector2 way) =>
        Climb(from, way, static (element, way) => element.CanBePressed && element.TakesDrag(way));

    internal static Touchable? PickedUp(SceneObject? from) =>
        Climb(from, 0, static (element, _) => element.PickUpSeconds > 0 && element.CanBePressed);

    internal static void Scroll(SceneObject? from, Vector2 notches) =>
        Climb(from, notches, static (element, notches) => element.CanBePressed && element.MakeWheel(notches));

    static Touchable? Climb<T>(SceneObject? at, T what, Func<Touchable, T, bool> takes)
    {
        for (; at is not null; at = at.Parent)
        for (int i = 0; i < at.Components.Count; i++)
            if (at.Components[i] is Touchable { IsActive: true } element && takes(element, what))
                return element;
        return null;
    }

    bool MakeWheel(Vector2 notches)
    {
        try
        {
            return Wheel(notches);
        }
        catch (Exception problem)
        {
            Report(nameof(Wheel), problem);
            return true;
        }
    }

    /// <summary>A button that fails must not end the game.</summary>
    void Tell(Action<Pointer> hook, Pointer pointer)
    {
        try
        {
            hook(pointer);
        }
        catch (Exception problem)
        {
            Report(hook.Method.Name, problem);
        }
    }
}
