using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Words over somebody's head. It is as large as its text and follows whom it belongs to.</summary>
public sealed class SpeechBubbleUI : Component
{
    /// <summary>A tap before that would skip words that nobody has read.</summary>
    public const float ReadySeconds = 0.8f;

    public required Box bubbleRoot, tail;
    public required Text messageText;
    public Group? canvasGroup;

    /// <summary>Seen when the player may go on.</summary>
    public Box? clickReadyIndicator;
    public Typewriter? typewriter;
    public float typewriterRevealDuration = 0.1f;
    public bool animateTextWithTypewriter;

    /// <summary>It is given keys of texts. One that isn't says what it is given, even when that looks like a key.</summary>
    public bool isLocalized = true;

    /// <summary>In cells, from where its owner stands.</summary>
    public Vector2 offset = new(0, 1), offsetBelow = new(0, -0.3f);

    Ref<SceneObject> _target;
    Action? _onCloseCallback;
    bool _isBelow;

    public bool IsOpen { get; private set; }

    Group Group => canvasGroup ??= Object.Get<Group>() ?? Object.Add(new Group());

    /// <param name="message">The key of a text. A bubble that isn't localized, and one without such a text, says it as it stands.</param>
    /// <param name="isBelow">What it speaks of is above whoever speaks.</param>
    public void Show(SceneObject target, string message, Action? onClose, float readySeconds = ReadySeconds, bool isBelow = false)
    {
        (_target, _onCloseCallback, IsOpen) = (target, onClose, true);
        if (isBelow != _isBelow) TurnOver();
        StopRoutines();
        SetReady(false);
        Object.IsOn = true;
        messageText.Value = (isLocalized ? Game.Find<Texts>()?.Find(message) : null) ?? message;
        messageText.Object.Get<MaxWidthController>()?.RefreshNow();
        if (animateTextWithTypewriter && typewriter is not null) Run(Co_Type(typewriter));
        Follow();
        Group.alpha = 1;
        Run(Co_BecomeReady(readySeconds));
    }

    public void Hide()
    {
        IsOpen = false;
        Group.alpha = 0;
        SetReady(false);
        _target = default;
        typewriter?.StopShowingText();
        Object.IsOn = false;
        Action? told = _onCloseCallback;
        _onCloseCallback = null;
        told?.Invoke();
    }

    public IEnumerator FadeOutAndHide(float duration)
    {
        yield return Game.Tweens.ValueTo(this, () => Group.alpha, alpha => Group.alpha = alpha, 0, duration).With(Ease.Linear).InRealTime();
        Hide();
    }

    protected override void LateUpdate() => Follow();

    void Follow()
    {
        if (IsOpen && _target.Now is { } target) WorldSpaceCanvasRoot.Instance?.PutAt(Object, target.Position + (_isBelow ? offsetBelow : offset));
    }

    void TurnOver()
    {
        _isBelow = !_isBelow;
        foreach (Box part in (ReadOnlySpan<Box>)[bubbleRoot, tail]) part.at = new(new(part.at.Anchor.X, 1 - part.at.Anchor.Y), part.at.Offset * new Vector2(1, -1));
        tail.Object.LocalScale *= new Vector2(1, -1);
    }

    void SetReady(bool ready)
    {
        if (clickReadyIndicator is { } indicator) indicator.Object.IsOn = ready;
    }

    IEnumerator Co_BecomeReady(float seconds)
    {
        yield return Wait.RealSeconds(seconds);
        SetReady(true);
    }

    IEnumerator Co_Type(Typewriter typewriter)
    {
        typewriter.ShowText(messageText.Value);
        yield return Wait.RealSeconds(typewriterRevealDuration);
        typewriter.SkipTypewriter();
    }
}
