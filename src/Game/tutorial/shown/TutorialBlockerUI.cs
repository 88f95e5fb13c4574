using System.Numerics;
using Engine;

/// <summary>
/// Lies over the game while a lesson speaks: it takes the taps, and carries pictures that point at a key or a part of
/// the screen. What a tap means is decided by <see cref="LessonWords"/>.
/// </summary>
public sealed partial class TutorialBlockerUI : Component
{
    const float LeastAlpha = 0.01f;

    /// <summary>A press that has moved so far, in canvas units, carries something.</summary>
    const float CarriesFrom = 40;

    public required Image transparentDim;

    /// <summary>Fills the screen, and is pressed by keys as well.</summary>
    public required Button tap;
    public required TutorialOverlayController overlayController;
    public List<GuideEntry> guideList = [];
    public bool allowClickAdvanceInMaskMode = true;

    GuideEntry? _shown;
    BlockerMode _mode;
    Vector2 _pressedAt,
        _movedTo;
    int _pressedBy;

    public Group Group => field ??= Object.Need<Group>();

    /// <summary>Whether the last press was on the part of the screen that is lit now.</summary>
    public bool WasLitPressed => _shown?.Object.Get<ScreenPointer>()?.Found is { } lit && WasPressed(lit);

    /// <summary>Whether the last press was on that part of the screen. Keys press no part.</summary>
    public bool WasPressed(Component part) =>
        Game.Own<LastHand>().Now != Hand.Keys && part.Object.Need<Box>().Contains(_pressedAt);

    /// <summary>Whether the player tries to carry off what lies there, although a lesson still speaks.</summary>
    public bool IsCarriedOff(Component part) =>
        Game.Screens.IsPressed && WasPressed(part) && Vector2.Distance(_pressedAt, _movedTo) > CarriesFrom;

    /// <summary>Gives the press that is held to what lies behind.</summary>
    public void HandOver()
    {
        Group.letsThrough = true;
        Game.Screens.Lose(_pressedBy);
        Game.Screens.Down(_pressedBy, _pressedAt);
        Game.Screens.Move(_pressedBy, _movedTo);
    }

    /// <summary>Whether the last press was on whatever is seen in that cell.</summary>
    public bool WasPressed(Grid cell)
    {
        Camera camera = Game.Drawing.Camera!; // Where there are cells, there is a camera.
        return Game.Own<LastHand>().Now != Hand.Keys && SeenThings.At(camera.ToWorld(_pressedAt)) == cell;
    }

    public void Show() => Show(BlockerMode.TransparentDim, blocking: true);

    public void Show(BlockerMode mode, bool blocking)
    {
        _mode = mode;
        Object.IsOn = true;
        Group.alpha = 1;
        Group.isLocked = false;
        Group.letsThrough = !blocking;
        transparentDim.Object.IsOn = mode != BlockerMode.Masking;
        if (mode == BlockerMode.Masking)
            overlayController.Show();
        else
            overlayController.Hide();
    }

    public void Hide()
    {
        HideGuide();
        overlayController.Hide();
        Group.letsThrough = true;
        Object.IsOn = false;
    }

    /// <summary>
    /// Shows a picture in place of the one before. False when there is no such picture: then nothing is shown.
    /// </summary>
    public bool ShowGuide(TutorialGuideType type, bool isBlocking)
    {
        HideGuide();
        // The same picture of a key serves for tapping and for holding it.
        TutorialGuideType panel = type == TutorialGuideType.SkillPress ? TutorialGuideType.KeyUp : type;
        if (guideList.Find(entry => entry.type == panel) is not { } found)
            return false;
        Show(BlockerMode.Guide, isBlocking && !found.letsThrough);
        if (found.Object.Get<KeyGuide>() is { } key)
            key.isHeld = type == TutorialGuideType.SkillPress;
        found.Object.IsOn = true;
        _shown = found;
        return true;
    }

    public void HideGuide()
    {
        _shown?.Object.IsOn = false;
        _shown = null;
    }

    protected override void Created() =>
        tap.Clicked += () =>
        {
            if (_mode != BlockerMode.Masking || allowClickAdvanceInMaskMode)
                TutorialManager.Instance.OnBlockerClicked();
        };

    /// <summary>
    /// Stays in front of the popups that a lesson explains, but behind the settings and all that they open, so that the
    /// player can use those. A lesson may have gone on in front of the settings.
    /// </summary>
    protected override void LateUpdate()
    {
        bool isInSettings =
            PopupCanvasManager.Instance.FindPopup<SettingsPopupUI>() is { IsOpen: true }
            && UIManager.Instance.CurrentOpenPopup is { } top
            && !TutorialManager.Instance.Leads(top);
        // The parent is the canvas of the popups.
        int place = isInSettings ? 0 : Object.Parent!.Children.Count - 1;
        if (Object.Place != place)
            Object.Place = place;
    }

    /// <summary>Keeps the group slightly visible, since invisible groups take no taps.</summary>
    protected override void Enabled()
    {
        Group.alpha = Math.Max(Group.alpha, LeastAlpha);
        Input input = Game.Of<Input>();
        input.PointerDown += Remember;
        input.PointerMoved += Follow;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Remember;
        input.PointerMoved -= Follow;
    }

    void Remember(int pointer, Vector2 place) => (_pressedBy, _pressedAt, _movedTo) = (pointer, place, place);

    void Follow(int pointer, Vector2 place)
    {
        if (pointer == _pressedBy)
            _movedTo = place;
    }

    public enum BlockerMode
    {
        TransparentDim = 0,
        Masking = 1,
        Guide = 2,
    }

    public enum TutorialGuideType
    {
        None = 0,
        KeyUp = 1,
        KeyDown = 2,
        KeyLeft = 3,
        KeyRight = 4,
        GetBless = 5,
        CheckKarmaPoint = 6,
        NoticeCurse = 7,
        RemoveCurse = 8,
        CheckBingoBless = 9,
        CheckBingoGrade = 10,
        SkillPress = 11,
        ShopPoint = 12,
        ShopEquipmentPickUp = 13,
        EquipPointTutorial = 14,
        EquipPointTutorial2 = 15,
        EquipPointTutorial3 = 16,
        EquipPointTutorial4 = 17,
        ShopHeroSummonTutorial = 18,
        CharacterUnlockTutorial = 19,
    }
}
