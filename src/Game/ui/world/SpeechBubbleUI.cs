using System.Collections;
using System.Numerics;
using Engine;

/// <summary>A speech bubble. It is as large as its text needs, and follows the speaker.</summary>
public sealed class SpeechBubbleUI : Component
{
    /// <summary>A tap before that would skip words that nobody has read.</summary>
    public const float ReadySeconds = 0.8f;

    public required Box bubbleRoot,
        tail;
    public required Text messageText;
    public Group? canvasGroup;

    /// <summary>Seen when the player may go on.</summary>
    public required Box clickReadyIndicator;
    public required Typewriter typewriter;
    public float typewriterRevealDuration = 0.1f;
    public bool animateTextWithTypewriter;

    /// <summary>
    /// Whether the message can be the key of a text. If not, the bubble shows it as it is, even when it looks like a
    /// key.
    /// </summary>
    public bool isLocalized = true;

    /// <summary>Where the bubble lies above, below and beside the speaker, in cells from where he stands.</summary>
    public Vector2 offset = new(0, 1),
        offsetBelow = new(0, -0.3f),
        offsetBeside = new(0.55f, 0.45f);

    /// <summary>The distance between a speaker and a bubble beside him.</summary>
    public float tailUnits = 34;

    Ref<SceneObject> _target;
    Action? _onCloseCallback;
    string _message = "";
    Vector2 _offset;
    bool _isBelow,
        _isPlaced;

    /// <summary>Where the file puts the parts, which is right for a bubble above the speaker.</summary>
    (Spot Bubble, Spot Tail, Spot Ready)? _above;

    public bool IsOpen { get; private set; }

    /// <summary>On which side of the speaker the bubble lies: 1 right, -1 left, 0 above or below him.</summary>
    public int Side { get; private set; }

    /// <summary>Null as long as nobody speaks.</summary>
    public SceneObject? Speaker => _target.Now;

    Group Group => canvasGroup ??= Object.Need<Group>();

    bool IsCutOff => bubbleRoot.AreaOnCanvas is { Size.Y: > 0 } area && area.Least.Y < Game.Screens.Window.Least.Y;

    /// <param name="message">
    /// The key of a text. If there is no such text, or <see cref="isLocalized"/> is false, it is shown as it is.
    /// </param>
    public void Show(
        SceneObject target,
        string message,
        Action? onClose,
        float readySeconds = ReadySeconds,
        BubblePlace place = BubblePlace.Above
    )
    {
        _target = target;
        _onCloseCallback = onClose;
        _message = message;
        IsOpen = true;
        _isPlaced = place != BubblePlace.Above;
        Turn(place, target);
        StopRoutines();
        SetReady(false);
        Object.IsOn = true;
        Write();
        if (animateTextWithTypewriter)
            Run(Co_Type());
        Follow();
        Group.alpha = 1;
        Run(Co_BecomeReady(readySeconds));
    }

    public void Hide()
    {
        IsOpen = false;
        _target = default;
        Object.IsOn = false;
        Action? told = _onCloseCallback;
        _onCloseCallback = null;
        told?.Invoke();
    }

    /// <summary>A routine that lets the bubble fade, and then hides it.</summary>
    public IEnumerator FadeOutAndHide(float duration)
    {
        yield return Game
            .Tweens.ValueTo(this, () => Group.alpha, alpha => Group.alpha = alpha, 0, duration)
            .With(Ease.Linear)
            .InRealTime();
        Hide();
    }

    protected override void Enabled() => Game.Of<Texts>().Changed += Write;

    protected override void LateUpdate()
    {
        Follow();
        if (!_isPlaced && _target.Now is { } speaker)
            LeaveFightInSight(speaker);
        // A speaker at the lower edge of the window has no room below him.
        if (!_isBelow || !IsCutOff || _target.Now is not { } target)
            return;
        Turn(BubblePlace.Beside, target);
        Follow();
    }

    protected override void Disabled() => Game.Of<Texts>().Changed -= Write;

    /// <summary>The player may change the language while somebody speaks, since he can't read it.</summary>
    void Write()
    {
        messageText.Value = (isLocalized ? Game.Of<Texts>().Find(_message) : null) ?? _message;
        messageText.Object.Need<MaxWidthController>().RefreshNow();
    }

    void Follow()
    {
        if (_target.Now is { } target)
            WorldSpaceCanvasRoot.Instance.PutAt(Object, target.Position + _offset);
    }

    /// <summary>
    /// Moves a new bubble below the speaker if it would hide a foe, a red cell or an altar above him, and hides none
    /// there.
    /// </summary>
    void LeaveFightInSight(SceneObject speaker)
    {
        _isPlaced = true;
        bubbleRoot.LayoutNow();
        if (!IsInTheWay())
            return;
        Turn(BubblePlace.Below, speaker);
        Follow();
        bubbleRoot.LayoutNow();
        if (!IsInTheWay())
            return;
        Turn(BubblePlace.Above, speaker);
        Follow();

        bool IsInTheWay() =>
            bubbleRoot.AreaOnCanvas is var covered
            && (PartOverRoom.HidesFoe(covered) || PartOverRoom.HidesAltar(covered));
    }

    /// <summary>Moves the bubble, which its file lays above the speaker, to another side of him.</summary>
    void Turn(BubblePlace place, SceneObject target)
    {
        _above ??= (bubbleRoot.at, tail.at, clickReadyIndicator.at);
        (Spot bubble, Spot point, Spot ready) = _above.Value;
        // Beside the speaker the sign lies under the middle of the bubble, or it would reach out of a narrow window.
        clickReadyIndicator.at =
            place == BubblePlace.Beside ? new(new(0.5f, ready.Anchor.Y), ready.Offset with { X = 0 }) : ready;
        _offset = place switch
        {
            BubblePlace.Below => offsetBelow,
            BubblePlace.Beside => offsetBeside,
            _ => offset,
        };
        (Side, _isBelow) = (0, place == BubblePlace.Below);
        if (place == BubblePlace.Beside)
        {
            PutBeside(target, point.Offset.Y);
            return;
        }
        bubbleRoot.pivot = null;
        bubbleRoot.at = _isBelow ? Over(bubble) : bubble;
        tail.at = _isBelow ? Over(point) : point;
        tail.Object.LocalAngle = _isBelow ? 180 : 0;

        static Spot Over(Spot spot) => new(new(spot.Anchor.X, 1 - spot.Anchor.Y), spot.Offset * new Vector2(1, -1));
    }

    /// <summary>On the side that has more room.</summary>
    void PutBeside(SceneObject target, float tailReach)
    {
        bool isRight =
            WorldSpaceCanvasRoot.Instance.Camera is not { } camera || target.Position.X <= camera.Object.Position.X;
        Side = isRight ? 1 : -1;
        _offset.X *= Side;
        var edge = new Vector2(isRight ? 0 : 1, 0.5f);
        bubbleRoot.pivot = edge;
        bubbleRoot.at = new(new(0.5f, 0.5f), new(Side * tailUnits, 0));
        tail.at = new(edge, new(Side * tailReach, 0));
        tail.Object.LocalAngle = -90 * Side;
    }

    void SetReady(bool ready) => clickReadyIndicator.Object.IsOn = ready;

    IEnumerator Co_BecomeReady(float seconds)
    {
        yield return Wait.RealSeconds(seconds);
        SetReady(true);
    }

    IEnumerator Co_Type()
    {
        typewriter.ShowText(messageText.Value);
        yield return Wait.RealSeconds(typewriterRevealDuration);
        typewriter.SkipTypewriter();
    }
}
