using System.Collections;
using System.Text.RegularExpressions;
using Engine;

/// <summary>
/// Says what an altar offers for as long as the hero stands before it. A popup or the name of the room hides it, and it
/// comes anew afterwards.
/// </summary>
public sealed partial class BlessingInfoVisController : Component
{
    const float LeastSeen = 0.001f,
        HueSeconds = 2.5f,
        HueStrength = 0.35f,
        ReadingSeconds = 3.5f;

    public required Text nameText,
        detailText;

    /// <summary>
    /// A second copy of the words, behind the first. It comes a moment later, and the name in it shines in changing
    /// colours, too faint to be read.
    /// </summary>
    public required Text nameBehind,
        detailBehind;

    /// <summary>
    /// Which sign it would have on the board: in the next run the same blessing may have another one.
    /// </summary>
    public required BingoSlotUI sign;
    public required Engine.Group group;

    /// <summary>Holds words and ledge. In the camp it leaves the doors on both sides free.</summary>
    public required Box frame;
    public Edges betweenDoors;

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

    Bless? _requestedBlessing;
    double _since;
    bool _isLeaving = true;
    Routine? _reminder;

    public bool IsVisible => group.alpha > LeastSeen;

    /// <summary>The blessing of the altar before which the hero stands, also while something hides the words.</summary>
    public Bless? Told => _requestedBlessing;

    bool IsBetweenDoors =>
        FixedCanvasManager.InstanceOrNone is { panels.IsCampShown: true } && !WhenWide.IsWide(Game.Screens);

    static bool IsPopupBlocking =>
        UIManager.Instance.IsTransitioning
        || UIManager.Instance.CurrentOpenPopup is not null
        || GameManager.Instance.onPopupOpen;

    /// <summary>The name of the room comes up in the place of the words.</summary>
    static bool IsRoomAnnounced => TransitionCanvasManager.Instance.IsStageAnnouncementVisible;

    [GeneratedRegex("<.*?>")]
    private static partial Regex Mark { get; }

    public void Show(BlessInstance blessing)
    {
        Show(blessing.BaseData, anchor: null);
        sign.SetBless(blessing);
    }

    /// <param name="anchor">Changes nothing: the words have one place, wherever the altar stands.</param>
    public void Show(Bless? blessData, SceneObject? anchor)
    {
        _requestedBlessing = blessData;
        _since = Clock.RealTime;
        _isLeaving = false;
        group.alpha = 0;
        sign.SetBless(null);
        if (blessData is null)
            return;
        foreach (Text name in (ReadOnlySpan<Text>)[nameText, nameBehind])
            name.WriteBy(() => StripRichText(Game.Of<Texts>().Get(blessData.localizedName.Name)));
        foreach (Text detail in (ReadOnlySpan<Text>)[detailText, detailBehind])
            detail.WriteBy(() =>
                blessData.localizedDescription is { } about ? StripRichText(Game.Of<Texts>().Get(about.Name)) : ""
            );
    }

    public void Hide()
    {
        if (_requestedBlessing is null)
            return;
        _requestedBlessing = null;
        (_since, _isLeaving) = (Clock.RealTime, true);
    }

    /// <summary>
    /// Shows the words of a blessing that was laid unread. Play goes on meanwhile, and the words of an altar take their
    /// place.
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
        if (_requestedBlessing is null && !IsVisible)
            return;
        if (IsPopupBlocking || IsRoomAnnounced)
            (group.alpha, _since) = (0, Clock.RealTime);
        frame.fill = IsBetweenDoors ? betweenDoors : default;
        float seconds = (float)(Clock.RealTime - _since);
        if (_isLeaving)
        {
            float part = Ease.InCubic.At(Math.Clamp(seconds / (exitDuration + textAnimationDelay), 0, 1));
            Place(group.Object, hideEndYOffset * part);
            group.alpha = Math.Min(group.alpha, 1 - part);
            foreach (Text text in (ReadOnlySpan<Text>)[nameText, nameBehind, detailText, detailBehind])
                Place(text.Object, exitOffsetY * part);
            return;
        }
        float shown = Ease.OutQuad.At(Math.Clamp(seconds / showDuration, 0, 1));
        Place(group.Object, showStartYOffset * (1 - shown));
        group.alpha = shown;
        Enter(nameText, seconds);
        Enter(detailText, seconds - textAnimationDelay);
        nameBehind.tint = Rainbow(seconds / HueSeconds);
        Enter(nameBehind, seconds - backTextDelay, HueStrength);
        Enter(detailBehind, seconds - textAnimationDelay - backTextDelay);
    }

    protected override void Disabled() => (_requestedBlessing, group.alpha) = (null, 0);

    IEnumerator Co_Remind(BlessInstance laid)
    {
        yield return Wait.While(() => PopupCanvasManager.Instance.banners.blessingUnlockBanner.IsActive);
        // By now the hero may read what another altar offers.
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

    void Enter(Text text, float seconds, float strength = 1)
    {
        float part = Ease.OutCubic.At(Math.Clamp(seconds / entryDuration, 0, 1)),
            floating = Math.Max(0, seconds - entryDuration);
        text.tint = text.tint.WithAlpha(part * strength);
        Place(text.Object, entryOffsetY * (1 - part) + swayAmplitude * MathF.Sin(floating / swayDuration * MathF.PI));
    }

    /// <summary>A colour that goes once through all hues for each whole number.</summary>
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
