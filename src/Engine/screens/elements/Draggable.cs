using System.Numerics;

namespace Engine;

/// <summary>
/// Can be carried and dropped on something else. In an upright list it is taken sideways or by a long press, so that
/// the list still scrolls.
/// </summary>
public sealed class Draggable : Touchable
{
    // How quickly it flies home, how near that counts as landed, and how long it takes to grow in the hand.
    const float HomeSpeed = 18,
        LeastWay = 2,
        LiftSeconds = 0.1f;

    /// <summary>The part that follows the pointer, in front of everything else.</summary>
    public required Box carried;

    /// <summary>Its scale while it is carried.</summary>
    public float lifted = 1.15f;

    Canvas? _front;
    ScrollView? _list;
    Pointer? _pointer;
    Vector2 _grip;

    /// <summary>Raised with the object under the pointer. The carried part then flies home by itself.</summary>
    public event Action<SceneObject>? Dropped;

    public override bool TakesPresses => false;
    public override float PickUpSeconds => 0.3f;

    public override bool TakesDrag(Vector2 way) => Object.GetInParents<ScrollView>()?.TakesDrag(way) != true;

    protected override void DragBegan(Pointer pointer)
    {
        // The first finger carries it, also while a second one pulls at it.
        if (_pointer is not null)
            return;
        SceneObject thing = carried.Object;
        _pointer = pointer;
        _grip = thing.Position - pointer.PressedAt;
        _list = Object.GetInParents<ScrollView>();
        // A canvas of its own takes it out of the mask of its list.
        _front ??= thing.Add(new Canvas { order = short.MaxValue - 1 });
        _front.IsOn = true;
        (thing.Get<Group>() ?? thing.Add<Group>()).letsThrough = true;
        thing.ScaleTo(lifted, LiftSeconds);
    }

    protected override void DragEnded(Pointer pointer)
    {
        if (pointer != _pointer)
            return;
        _pointer = null;
        SceneObject thing = carried.Object;
        thing.ScaleTo(1, LiftSeconds);
        SceneObject? under = pointer.WasLost ? null : Game.Screens.Under(pointer.Position);
        thing.Need<Group>().letsThrough = false;
        if (under is not null)
            Dropped.Tell(under, "screen", this);
    }

    protected override void LateUpdate()
    {
        if (_front is not { IsOn: true })
            return;
        Box box = carried;
        if (_pointer is { } pointer)
        {
            _list?.Carry(pointer.Position);
            Vector2 before = box.Object.LocalPosition;
            box.Object.Position = pointer.Position + _grip;
            box.Shift += box.Object.LocalPosition - before;
        }
        else
        {
            box.Shift *= 1 - HomeSpeed * Clock.StepSeconds;
            if (box.Shift.Length() < LeastWay)
                Land();
        }
    }

    protected override void Disabled() => Land();

    void Land()
    {
        if (_front is not { IsOn: true })
            return;
        _front.IsOn = false;
        carried.Shift = Vector2.Zero;
        carried.Object.LocalScale = Vector2.One;
    }
}
