using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The blessing that the player drags. It follows the pointer and lights up the slot below, and is larger than that, so
/// that a thumb doesn't hide it.
/// </summary>
public sealed class DraggableIcon : Singleton<DraggableIcon>
{
    const float LiftSeconds = 0.1f,
        Larger = 1.34f;
    const float RestingDegrees = -6,
        MostDegrees = 14,
        DegreesPerUnit = 1,
        SwingSpeed = 12;

    public required BingoSlotUI face;

    /// <summary>Holds all that is carried.</summary>
    public required Box hand;

    IReadOnlyList<BingoSlotUI> _slots = [];
    Pointer? _pointer;
    BlessInstance? _carried;
    BingoSlotUI? _over;
    BingoSlotUI _measure = null!; // Show sets it.
    float _scale;

    /// <summary>The slot under it changed.</summary>
    public event Action? Moved;

    /// <summary>A blessing is being dragged.</summary>
    public bool IsShown => hand.Object.IsOn;

    /// <summary>
    /// The finger that drags the blessing is still down. So if a drag has just ended, it was that of another finger.
    /// </summary>
    public bool IsHeld => _pointer is { IsDown: true, WasLost: false };

    /// <summary>
    /// The slot on which the blessing would be dropped. That is the one under the pointer, even if the blessing still
    /// lags behind. Null beside all slots, and if the system has taken the pointer away.
    /// </summary>
    public BingoSlotUI? Over
    {
        get
        {
            if (_pointer is not { WasLost: false } pointer)
                return null;
            BingoSlotUI? under = null;
            foreach (BingoSlotUI slot in _slots)
                if (slot.IsNear(pointer.Position))
                    under = slot;
            return under;
        }
    }

    /// <summary>The scale at which the blessing is as large as one in the slot that it was over last.</summary>
    float ScaleOfPlace =>
        _measure.Object.Need<Box>().AreaOnCanvas.Size.X / (hand.size.X * _measure.Object.LocalScale.X);

    /// <param name="fromIndex">The index of the slot from which it is dragged.</param>
    /// <param name="slots">Those that it can be dropped on.</param>
    public void Show(BlessInstance bless, int fromIndex, IReadOnlyList<BingoSlotUI> slots)
    {
        _slots = slots;
        _carried = bless;
        _measure = slots.First(slot => slot.GetIndex() == fromIndex);
        _pointer = Game.Screens.PointerOn(_measure);
        _scale = 0;
        face.SetBless(bless);
        hand.Object.IsOn = true;
        hand.Object.LocalAngle = 0;
        hand.Object.LocalScale = new(ScaleOfPlace);
        Follow();
    }

    /// <summary>
    /// The dropped blessing falls into its slot or glides home, and all others that have moved hop to their new places.
    /// </summary>
    /// <param name="redraw">Draws the slots as they are now.</param>
    public void LetGo(DropResult result, Action redraw)
    {
        Dictionary<BlessInstance, Vector2> before = [];
        foreach (BingoSlotUI slot in _slots)
            if (slot.GetCurrentBless() is { } there)
                before[there] = slot.Object.Position;
        if (_carried is { } carried)
            before[carried] = hand.Object.Position;
        hand.Object.IsOn = false;
        Light(null);
        redraw();
        foreach (BingoSlotUI slot in _slots)
        {
            if (slot.GetCurrentBless() is not { } now || !before.TryGetValue(now, out Vector2 place))
                continue;
            if (now == _carried && result == DropResult.Laid)
                slot.tile?.Drop();
            else if (now == _carried && result == DropResult.Refused)
                slot.tile?.Refuse();
            else if (place != slot.Object.Position)
                slot.tile?.Hop(place - slot.Object.Position);
        }
        _carried = null;
    }

    protected override void LateUpdate()
    {
        if (IsShown)
            Follow();
    }

    void Follow()
    {
        if (_pointer is not { } pointer)
            return;
        BingoSlotUI? under = Over;
        // Between two slots the blessing keeps the size that it had over the last one. If it were as large as in the
        // slot where it waited, it would cover its description and the button.
        _measure = under ?? _measure;
        if (MathF.Abs(ScaleOfPlace - _scale) > 0.01f)
        {
            _scale = ScaleOfPlace;
            Game.Tweens.Kill(hand.Object);
            hand.Object.ScaleTo(_scale * Larger, LiftSeconds).With(Ease.OutBack);
        }
        Vector2 before = hand.Shift;
        hand.Shift = pointer.Position - CanvasFit.Middle;
        // The blessing lags behind the finger as something heavy would.
        float swing = Math.Clamp((before.X - hand.Shift.X) * DegreesPerUnit, -MostDegrees, MostDegrees);
        hand.Object.LocalAngle = float.Lerp(
            hand.Object.LocalAngle,
            RestingDegrees + swing,
            SwingSpeed * Clock.StepSeconds
        );
        if (under == _over)
            return;
        if (under is not null)
            Sfx.Play(SfxId.UI_BingoSlotHover);
        Light(under);
        Moved?.Invoke();
    }

    void Light(BingoSlotUI? slot)
    {
        _over?.HideHighlight();
        _over = slot;
        slot?.ShowHighlight();
        face.SetCursed(slot is { IsCursed: true });
    }
}
