using System.Numerics;
using Engine;

/// <summary>
/// One slot of a board: a blessing in the colour of its tag, and whether it is cursed. It can be tapped, and what lies
/// there be carried away.
/// </summary>
public sealed class BingoSlotUI : Touchable
{
    const float FadeSeconds = 0.2f,
        BeatSeconds = 0.96f,
        Brightest = 0.55f;

    public required Image setImage,
        tagImage;
    public Box? cursedVisual,
        unusableVisual;

    /// <summary>Small boards show signs only, and have a mark for those in a finished line.</summary>
    public Image? blessImage,
        frameImage,
        highlightEffect;
    public Box? lineVisual;

    /// <summary>
    /// How much paler its frame is than the tag's colour, to stand out where that colour lies all around.
    /// </summary>
    public float paleFrame;

    /// <summary>The blessing itself, which can move while its slot stays.</summary>
    public TileMoves? tile;

    /// <summary>Looks out of a cursed slot that holds no blessing.</summary>
    public Box? cursedFace;

    Action<int, bool>? _chosen;
    Action<int, BlessInstance>? _lifted;
    Action? _letGo;
    SlotMode _mode;
    BlessInstance? _bless;
    int _index;
    bool _isInteractable = true;
    Color _plate = Color.White;
    Color? _plainFrame;
    double? _pulsesSince;

    /// <summary>The player wants to read about a blessing, and has tapped there.</summary>
    public static event Action<BlessInstance, Vector2>? OnInfoPopupRequested
    {
        add => Game.Own<Readers>().Asked += value;
        remove => Game.Own<Readers>().Asked -= value;
    }

    public override bool TakesPresses => _isInteractable;

    public bool IsCursed => cursedVisual is { Object.IsOn: true };

    /// <summary>Nothing can be laid there.</summary>
    public bool IsUnusable => unusableVisual is { Object.IsOn: true };

    /// <summary>A place on a board where nothing lies, and that only takes what is carried there.</summary>
    public bool IsBare => _bless is null && _chosen is null && Object.GetInParents<BingoBoardView>() is not null;

    public BlessInstance? GetCurrentBless() => _bless;

    public int GetIndex() => _index;

    /// <summary>A finger that lies between two slots means one of them.</summary>
    public bool IsNear(Vector2 canvasPoint)
    {
        const float Gap = 12;
        Area area = Object.Need<Box>().AreaOnCanvas;
        return IsActive
            && new Area(area.Least - new Vector2(Gap / 2), area.Size + new Vector2(Gap)).Contains(canvasPoint);
    }

    public override bool TakesDrag(Vector2 way) => _isInteractable && _mode == SlotMode.Draggable && _bless is not null;

    public void Setup(
        int index,
        SlotMode mode,
        Action<int, bool>? placementCallback = null,
        Action<int, BlessInstance>? beginDragCallback = null,
        Action? endDragCallback = null
    )
    {
        _index = index;
        _mode = mode;
        _chosen = placementCallback;
        _lifted = beginDragCallback;
        _letGo = endDragCallback;
    }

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
        Picture? sign = null;
        setImage.Object.IsOn = false;
        if (bless is { ActiveTags.Count: > 0 } && !isHidden)
        {
            BlessTag tag = bless.ActiveTags.First();
            setImage.tint = _plate = mapping.GetColorByTag(tag);
            setImage.Object.IsOn = true;
            sign = mapping.tagImages[(int)tag];
        }
        Show(tagImage, sign);
    }

    public void SetFrameColor(Color frameColor) => SetFrameColor(frameColor, BingoManager.Instance.colorMapping);

    public void SetCursed(bool isCursed)
    {
        cursedVisual?.Object.IsOn = isCursed;
        cursedFace?.Object.IsOn = isCursed;
    }

    public void SetUnusable(bool isUnusable) => unusableVisual?.Object.IsOn = isUnusable;

    public void SetInteractable(bool interactable) => _isInteractable = interactable;

    public void ShowHighlight() => FadeHighlight(1);

    public void HideHighlight() => FadeHighlight(0);

    /// <summary>Lets the tile pulse, in one beat with all others that do.</summary>
    public void SetSetImagePulse(bool active)
    {
        if (active && setImage.Object.IsOn)
            _pulsesSince ??= Clock.RealTime;
        else if (_pulsesSince is not null)
            (_pulsesSince, setImage.tint) = (null, _plate);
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
        bool isPlace = _mode == SlotMode.Draggable && _bless is null;
        if (isPlace || _mode == SlotMode.Placement)
            _chosen?.Invoke(_index, _bless is not null);
        else if (_bless is { HiddenUntilPlacement: false } bless)
            Game.Own<Readers>().Ask(bless, pointer.Position);
    }

    protected override void DragBegan(Pointer pointer)
    {
        if (_bless is { } bless)
            _lifted?.Invoke(_index, bless);
    }

    protected override void DragEnded(Pointer pointer) => _letGo?.Invoke();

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

    sealed class Readers
    {
        public event Action<BlessInstance, Vector2>? Asked;

        public void Ask(BlessInstance bless, Vector2 place) => Asked?.Invoke(bless, place);
    }
}

public enum SlotMode
{
    /// <summary>A tap tells about the blessing.</summary>
    Info = 0,

    /// <summary>A tap chooses the slot.</summary>
    Placement = 1,

    /// <summary>The blessing can be carried, and a tap tells about it. A tap on an empty slot chooses it.</summary>
    Draggable = 2,
}
