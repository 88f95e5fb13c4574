using System.Numerics;
using Engine;

/// <summary>
/// One slot of a board. It shows a blessing in the colour of its tag, and whether the slot is cursed. It can be tapped,
/// and its blessing can be dragged away.
/// </summary>
public sealed class BingoSlotUI : Touchable, ICarryPlace
{
    const float FadeSeconds = 0.2f,
        BeatSeconds = 0.96f,
        Brightest = 0.55f;

    public required Image setImage,
        tagImage;
    public Box? cursedVisual,
        unusableVisual;

    /// <summary>
    /// Null where a screen has no room for them: small boards show only the signs of tags, and mark slots of complete
    /// lines with <see cref="lineVisual"/>.
    /// </summary>
    public Image? blessImage,
        frameImage,
        highlightEffect;
    public Box? lineVisual;

    /// <summary>
    /// How much white is mixed into the colour of the frame, so that it stands out before a background of the same
    /// colour.
    /// </summary>
    public float paleFrame;

    /// <summary>The blessing itself, which can move while its slot stays.</summary>
    public TileMoves? tile;

    /// <summary>A face that looks out of a cursed slot.</summary>
    public Box? cursedFace;

    Use _use = new(0, SlotMode.Info, null, null, null);
    BlessInstance? _bless;
    bool _isInteractable = true;

    /// <summary>The colours of the tile and of the frame, without pulse and line.</summary>
    Color _plate = Color.White;
    Color? _plainFrame;
    double? _pulsesSince;

    /// <summary>The player has tapped a blessing, at that point, to read what it does.</summary>
    public static event Action<BlessInstance, Vector2>? OnInfoPopupRequested
    {
        add => Game.Own<Readers>().Asked += value;
        remove => Game.Own<Readers>().Asked -= value;
    }

    public override bool TakesPresses => _isInteractable;

    public bool IsCursed => cursedVisual is { Object.IsOn: true };

    /// <summary>No blessing can be placed here.</summary>
    public bool IsUnusable => unusableVisual is { Object.IsOn: true };

    /// <summary>
    /// An empty slot of a board that does nothing when it is tapped: it is of use only to somebody who carries a
    /// blessing.
    /// </summary>
    public bool IsBare => _bless is null && _use.Chosen is null && Object.GetInParents<BingoBoardView>() is not null;

    public BlessInstance? GetCurrentBless() => _bless;

    public int GetIndex() => _use.Index;

    /// <summary>
    /// Whether the point lies on the slot or in the gap beside it, so that a finger between two slots still means one
    /// of them.
    /// </summary>
    public bool IsNear(Vector2 canvasPoint)
    {
        const float Gap = 12;
        Area area = Object.Need<Box>().AreaOnCanvas;
        return IsActive
            && new Area(area.Least - new Vector2(Gap / 2), area.Size + new Vector2(Gap)).Contains(canvasPoint);
    }

    public override bool TakesDrag(Vector2 way) =>
        _isInteractable && _use.Mode == SlotMode.Draggable && _bless is not null;

    public void Setup(
        int index,
        SlotMode mode,
        Action<int, bool>? placementCallback = null,
        Action<int, BlessInstance>? beginDragCallback = null,
        Action? endDragCallback = null
    ) => _use = new(index, mode, placementCallback, beginDragCallback, endDragCallback);

    public void SetBless(
        BlessInstance? bless,
        TagColorMapping? colorMappingOverride = null,
        Color? frameColorOverride = null
    )
    {
        SetSetImagePulse(false);
        _bless = bless;
        TagColorMapping mapping = colorMappingOverride ?? BingoManager.Instance.colorMapping;
        SetFrameColor(frameColorOverride ?? mapping.noneBingoColor, mapping);
        bool isHidden = bless is { HiddenUntilPlacement: true };
        Show(blessImage, isHidden ? KarmaHiddenBlessingVisual.ReplacementSprite : bless?.BaseData.itemIcon);
        setImage.Object.IsOn = false;
        Show(tagImage, null);
        if (bless is { ActiveTags.Count: > 0 } && !isHidden)
            ShowSign(bless.ActiveTags.First(), mapping);
    }

    /// <summary>Shows another sign than the blessing has.</summary>
    public void ShowSign(BlessTag sign) => ShowSign(sign, BingoManager.Instance.colorMapping);

    public void SetFrameColor(Color frameColor) => SetFrameColor(frameColor, BingoManager.Instance.colorMapping);

    public void SetCursed(bool isCursed)
    {
        cursedVisual?.Object.IsOn = isCursed;
        cursedFace?.Object.IsOn = isCursed;
    }

    public void SetUnusable(bool isUnusable) => unusableVisual?.Object.IsOn = isUnusable;

    public void SetInteractable(bool interactable) => _isInteractable = interactable;

    /// <summary>Whatever is here, a blessing or the face of a curse, won't have another blessing.</summary>
    public void Refuse()
    {
        tile?.Refuse();
        cursedFace?.Shake(TileMoves.RefusalDegrees, TileMoves.RefusalSeconds);
    }

    public void ShowHighlight() => FadeHighlight(1);

    public void HideHighlight() => FadeHighlight(0);

    /// <summary>Lets the tile pulse, in time with all others that do.</summary>
    public void SetSetImagePulse(bool active)
    {
        if (active && setImage.Object.IsOn)
            _pulsesSince ??= Clock.RealTime;
        else if (_pulsesSince is not null)
            (_pulsesSince, setImage.tint) = (null, _plate);
    }

    /// <summary>Chooses the slot as a tap does. False for a blessing, of which a tap only tells.</summary>
    public bool TryChoose()
    {
        bool isPlace = _use.Mode == SlotMode.Draggable && _bless is null;
        if (!isPlace && _use.Mode != SlotMode.Placement)
            return false;
        _use.Chosen?.Invoke(_use.Index, _bless is not null);
        return true;
    }

    protected override void Update()
    {
        if (_pulsesSince is not { } since)
            return;
        double now = Clock.RealTime;
        float beat = (1 - MathF.Cos((float)(now / BeatSeconds % 1) * MathF.Tau)) / 2;
        setImage.tint = Color.Mix(
            _plate,
            Color.White,
            Brightest * beat * Math.Min(1, (float)(now - since) / FadeSeconds)
        );
    }

    protected override void Disabled() => SetSetImagePulse(false);

    protected override void Click(Pointer pointer)
    {
        if (TryChoose())
            return;
        if (_bless is { HiddenUntilPlacement: false } bless)
            Game.Own<Readers>().Ask(bless, pointer.Position);
        else if (IsCursed)
            Refuse();
    }

    // TakesDrag refuses empty slots.
    protected override void DragBegan(Pointer pointer) => _use.Lifted?.Invoke(_use.Index, _bless!);

    protected override void DragEnded(Pointer pointer) => _use.LetGo?.Invoke();

    void ShowSign(BlessTag sign, TagColorMapping mapping)
    {
        setImage.tint = _plate = mapping.GetColorByTag(sign);
        setImage.Object.IsOn = true;
        Show(tagImage, mapping.tagImages[(int)sign]);
    }

    void SetFrameColor(Color frameColor, TagColorMapping mapping)
    {
        bool isInLine = frameColor != mapping.noneBingoColor && _bless is not { HiddenUntilPlacement: true };
        lineVisual?.Object.IsOn = isInLine;
        if (frameImage is null)
            return;
        _plainFrame ??= frameImage.tint;
        frameImage.tint = isInLine ? Color.Mix(frameColor.WithAlpha(1), Color.White, paleFrame) : _plainFrame.Value;
    }

    void FadeHighlight(float alpha)
    {
        if (highlightEffect is not { } light)
            return;
        Game.Tweens.Kill(light);
        Game.Tweens.ValueTo(light, () => light.tint.A, a => light.tint = light.tint.WithAlpha(a), alpha, FadeSeconds);
    }

    static void Show(Image? image, Picture? picture)
    {
        if (image is not null)
            (image.picture, image.Object.IsOn) = (picture, picture is not null);
    }

    /// <summary>What the screen around it wants of the slot.</summary>
    sealed record Use(
        int Index,
        SlotMode Mode,
        Action<int, bool>? Chosen,
        Action<int, BlessInstance>? Lifted,
        Action? LetGo
    );

    sealed class Readers
    {
        public event Action<BlessInstance, Vector2>? Asked;

        public void Ask(BlessInstance bless, Vector2 place) => Asked?.Invoke(bless, place);
    }
}

public enum SlotMode
{
    /// <summary>A tap shows what the blessing does.</summary>
    Info = 0,

    /// <summary>A tap chooses the slot.</summary>
    Placement = 1,

    /// <summary>
    /// The blessing can be dragged, and a tap shows what it does. A tap on an empty slot chooses the slot.
    /// </summary>
    Draggable = 2,
}
