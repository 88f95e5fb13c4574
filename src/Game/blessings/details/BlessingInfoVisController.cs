using System.Collections;
using System.Text.RegularExpressions;
using Engine;

/// <summary>
/// Shows what an altar offers, for as long as the hero stands before it. The words float in, sway, and float out again;
/// how they look depends only on the time since they began to come or go. While a popup covers them that time is reset,
/// so they float in once more when it closes.
/// </summary>
public sealed partial class BlessingInfoVisController : Component
{
    const float LeastSeen = 0.001f,
        HueSeconds = 2.5f,
        HueStrength = 0.35f,
        ReadingSeconds = 3.5f,
        CameraSeconds = 0.4f;

    public required Text nameText,
        detailText;

    /// <summary>
    /// A second copy of the words, behind the first. It comes a moment later, and its name glows faintly in changing
    /// colours.
    /// </summary>
    public required Text nameBehind,
        detailBehind;

    /// <summary>
    /// The blessing's tag as it would look on the board. The same blessing can have another tag in the next run.
    /// </summary>
    public required BingoSlotUI sign;
    public required DrawnSign drawnSign;
    public required Engine.Group group;

    /// <summary>
    /// Holds the words and the panel behind them. In the camp it is narrower, to leave the doors on both sides free.
    /// </summary>
    public required Box frame;
    public Edges betweenDoors;

    /// <summary>The panel behind the words. Short messages keep clear of it while it is there.</summary>
    public required Box ledge;

    /// <summary>How far below their usual place the words lie when they would hide the altar or the hero.</summary>
    public float lower = 760;

    public float showStartYOffset = -20,
        hideEndYOffset = 20,
        showDuration = 0.6f;
    public float entryOffsetY = 30,
        entryDuration = 0.35f,
        exitOffsetY = 20,
        exitDuration = 0.3f;

    /// <summary>The description follows the name.</summary>
    public float textAnimationDelay = 0.12f;
    public float backTextDelay = 0.1f;
    public float swayAmplitude = 3,
        swayDuration = 1.6f;

    /// <summary>When the words last began to come in, or to go out.</summary>
    double _since;

    /// <summary>When the camera is back from a popup, for which it shows the hero elsewhere.</summary>
    double _isBackAt;
    Routine? _reminder;

    /// <summary>The altar whose blessing is told; null for one that the hero has laid.</summary>
    SceneObject? _altar;

    /// <summary>Chance has given the told blessing its sign, which is shown as soon as the words are seen.</summary>
    bool _isDrawn;

    /// <summary>How far below their usual place the words are. From there they don't come back until they go.</summary>
    float _lowered;
    bool _isPlaced;

    public bool IsVisible => group.alpha > LeastSeen;

    /// <summary>The blessing whose words are shown, even while something covers them. Null once they go out.</summary>
    public Bless? Told { get; private set; }

    /// <summary>Whether it tells of a blessing that the hero has laid already.</summary>
    public bool IsReminding => Told is not null && _altar is null;

    static bool IsBetweenDoors => FixedCanvasManager.InstanceOrNone is { panels.IsNarrowCampShown: true };

    static bool IsPopupBlocking =>
        UIManager.Instance.IsTransitioning
        || UIManager.Instance.CurrentOpenPopup is not null
        || GameManager.Instance.onPopupOpen;

    /// <summary>The name of the room appears in the same place as the words.</summary>
    static bool IsRoomAnnounced => TransitionCanvasManager.Instance.IsStageAnnouncementVisible;

    /// <summary>The news of another blessing lie over the words, but for a wide window, where they have room.</summary>
    bool IsBehindNews =>
        PopupCanvasManager.Instance.banners.blessingUnlockBanner is { IsActive: true } news
        && news.Object.Need<Box>().AreaOnCanvas.Touches(Object.Need<Box>().AreaOnCanvas);

    /// <summary>In a wide window the room lies beside the words, and in the camp they lie between its doors.</summary>
    bool IsInTheWay
    {
        get
        {
            if (IsBetweenDoors || WhenWide.IsWide(Game.Screens))
                return false;
            Box box = Object.Need<Box>();
            // The last picture may have been drawn before their last move.
            box.LayoutNow();
            Area now = box.AreaOnCanvas,
                usual = new(now.Least - box.Shift, now.Size);
            return _altar is not null && PartOverRoom.Hides(usual, _altar)
                || GameManager.InstanceOrNone?.ActivePlayer is { } hero && PartOverRoom.Hides(usual, hero.Object);
        }
    }

    [GeneratedRegex("<.*?>")]
    private static partial Regex Mark { get; }

    /// <param name="isDrawn">Whether the player sees that chance has given the blessing its sign.</param>
    public void Show(BlessInstance blessing, SceneObject? altar = null, bool isDrawn = false)
    {
        Show(blessing.BaseData, anchor: null);
        WriteAbout(() => StripRichText(BlessingWords.Of(blessing)));
        (_altar, _isDrawn) = (altar, isDrawn);
        sign.SetBless(blessing);
    }

    /// <param name="anchor">Changes nothing: the words have one place, wherever the altar stands.</param>
    public void Show(Bless? blessData, SceneObject? anchor)
    {
        (Told, _since, _altar, _isPlaced, _isDrawn) = (blessData, Clock.RealTime, null, false, false);
        group.alpha = 0;
        drawnSign.Settle();
        sign.SetBless(null);
        if (blessData is null)
            return;
        foreach (Text name in (ReadOnlySpan<Text>)[nameText, nameBehind])
            name.WriteBy(() => StripRichText(Game.Of<Texts>().Get(blessData.localizedName.Name)));
        WriteAbout(() =>
            blessData.localizedDescription is { } about ? StripRichText(Game.Of<Texts>().Get(about.Name)) : ""
        );
    }

    public void Hide()
    {
        if (Told is null)
            return;
        (Told, _since) = (null, Clock.RealTime);
        drawnSign.Settle();
    }

    /// <summary>
    /// Shows the words of a blessing that the player has placed without knowing what it does. The game goes on
    /// meanwhile, and the words of an altar replace them.
    /// </summary>
    public void Remind(BlessInstance laid)
    {
        _reminder?.Stop();
        _reminder = Run(Co_Remind(laid));
    }

    public static string StripRichText(string text) =>
        Mark.Replace(text.Replace("<br>", "\n").Replace("<br/>", "\n").Replace("<br />", "\n"), "");

    protected override void LateUpdate()
    {
        if (Told is null && !IsVisible)
            return;
        // The camera may still have been on its way to the hero when they came.
        bool isAltarHidden = _isPlaced && _lowered == 0 && Told is not null && _altar is not null && IsInTheWay;
        if (IsPopupBlocking)
            _isBackAt = Clock.RealTime + CameraSeconds;
        if (!Clock.IsRealOver(_isBackAt) || IsRoomAnnounced || IsBehindNews || isAltarHidden)
        {
            (group.alpha, _since, _isPlaced) = (0, Clock.RealTime, false);
            ledge.Object.IsOn = false;
            return;
        }
        frame.fill = IsBetweenDoors ? betweenDoors : default;
        float seconds = (float)(Clock.RealTime - _since);
        if (Told is null)
            GoOut(seconds);
        else
            ComeIn(seconds);
        ledge.Object.IsOn = IsVisible;
    }

    protected override void Disabled()
    {
        (Told, group.alpha) = (null, 0);
        ledge.Object.IsOn = false;
    }

    void ComeIn(float seconds)
    {
        if (!_isPlaced)
        {
            (_isPlaced, _lowered) = (true, IsInTheWay ? lower : 0);
            if (_isDrawn)
                drawnSign.Turn();
        }
        float part = Ease.OutQuad.At(Math.Min(seconds / showDuration, 1));
        Place(group.Object, showStartYOffset * (1 - part) - _lowered);
        group.alpha = part;
        Enter(nameText, seconds);
        Enter(detailText, seconds - textAnimationDelay);
        nameBehind.tint = Rainbow(seconds / HueSeconds);
        Enter(nameBehind, seconds - backTextDelay, HueStrength);
        Enter(detailBehind, seconds - textAnimationDelay - backTextDelay);
    }

    void GoOut(float seconds)
    {
        float part = Ease.InCubic.At(Math.Min(seconds / (exitDuration + textAnimationDelay), 1));
        Place(group.Object, hideEndYOffset * part - _lowered);
        // They may not have come in completely.
        group.alpha = Math.Min(group.alpha, 1 - part);
        foreach (Text text in (ReadOnlySpan<Text>)[nameText, nameBehind, detailText, detailBehind])
            Place(text.Object, exitOffsetY * part);
    }

    void WriteAbout(Func<string> words)
    {
        detailText.WriteBy(words);
        detailBehind.WriteBy(words);
    }

    IEnumerator Co_Remind(BlessInstance laid)
    {
        yield return Wait.While(() => PopupCanvasManager.Instance.banners.blessingUnlockBanner.IsActive);
        // By now the player may be reading what an altar offers.
        if (Told is not null)
            yield break;
        Show(laid);
        try
        {
            yield return Wait.Until(() => IsVisible);
            yield return Wait.RealSeconds(ReadingSeconds);
        }
        finally
        {
            if (Told == laid.BaseData)
                Hide();
        }
    }

    /// <summary>One text floats in, and then sways up and down.</summary>
    void Enter(Text text, float seconds, float strength = 1)
    {
        float part = Ease.OutCubic.At(Math.Clamp(seconds / entryDuration, 0, 1)),
            floating = Math.Max(0, seconds - entryDuration);
        text.tint = text.tint.WithAlpha(part * strength);
        Place(text.Object, entryOffsetY * (1 - part) + swayAmplitude * MathF.Sin(floating / swayDuration * MathF.PI));
    }

    /// <summary>Goes once through all hues from one whole number to the next.</summary>
    static Color Rainbow(float turn)
    {
        const float Middle = 0.63f,
            Swing = 0.27f,
            Third = 1 / 3f;
        return new(Part(0), Part(Third), Part(2 * Third));

        float Part(float from) => Middle + Swing * MathF.Cos((turn - from) * MathF.Tau);
    }

    static void Place(SceneObject thing, float y) => thing.Need<Box>().Shift = new(0, y);
}
