using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>The blessing in the player's hand: it follows the finger, larger than a slot, so that a thumb doesn't hide it. The slot below lights up.</summary>
public sealed class DraggableIcon : Singleton<DraggableIcon>
{
    const float LiftSeconds = 0.1f, Larger = 1.34f;

    public required BingoSlotUI face;

    /// <summary>All of what is carried.</summary>
    public required Box hand;

    IReadOnlyList<BingoSlotUI> _slots = [];
    Pointer? _pointer;

    /// <summary>The slot under it changed.</summary>
    public event Action? Moved;

    /// <summary>Somebody carries a blessing.</summary>
    public bool IsShown => hand.Object.IsOn;

    /// <summary>The finger hasn't let go yet: what has just ended was the drag of another one.</summary>
    public bool IsHeld => _pointer is { IsDown: true, WasLost: false };

    /// <summary>Where it would be dropped.</summary>
    public BingoSlotUI? Over { get; private set; }

    public Vector2 Place => hand.Object.Position;

    /// <param name="slotSize">On the canvas.</param>
    /// <param name="slots">Those that it can be dropped on.</param>
    public void Show(BlessInstance bless, float slotSize, IReadOnlyList<BingoSlotUI> slots)
    {
        (_pointer, _slots) = (Game.Screens.Dragging, slots);
        face.SetBless(bless);
        hand.Object.IsOn = true;
        float scale = slotSize / hand.size.X;
        hand.Object.LocalScale = new(scale);
        hand.Object.ScaleTo(scale * Larger, LiftSeconds).With(Ease.OutBack);
        Follow();
    }

    public void Hide()
    {
        hand.Object.IsOn = false;
        Light(null);
    }

    protected override void LateUpdate()
    {
        if (IsShown) Follow();
    }

    void Follow()
    {
        if (_pointer is not { } pointer) return;
        hand.Shift = pointer.Position - new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
        BingoSlotUI? under = null;
        if (!pointer.WasLost)
            foreach (BingoSlotUI slot in _slots)
                if (slot.IsNear(pointer.Position)) under = slot;
        if (under == Over) return;
        if (under is not null) Sfx.Play(SfxId.UI_BingoSlotHover);
        Light(under);
        Moved?.Invoke();
    }

    void Light(BingoSlotUI? slot)
    {
        Over?.HideHighlight();
        Over = slot;
        slot?.ShowHighlight();
    }
}
