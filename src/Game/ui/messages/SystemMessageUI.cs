using System.Collections;
using Engine;

/// <summary>
/// A short message that stays for a while, or until it is tapped. A newer one replaces it; the callback of the older
/// one is then never called.
/// </summary>
public sealed class SystemMessageUI : Touchable
{
    const float DefaultFadeSeconds = 0.1f,
        DefaultDisplayHold = 0;

    public Group? canvasGroup;
    public required Text messageText;

    /// <summary>The button that keys press to end the message.</summary>
    public required Button tap;

    /// <summary>Seen as long as it stays until it is tapped.</summary>
    public required Box waitsForTap;

    Routine? _routine;
    Action? _onComplete;

    /// <summary>Whether the message still waits for a tap.</summary>
    bool _waitForClick;

    /// <summary>In real time: from when on taps count, and until when the message stays at least.</summary>
    double _pointerClickableAfterUnscaledTime,
        _endsAt;

    public bool IsShowing { get; private set; }

    /// <summary>
    /// Lets the time of the message begin only when the player is back from another window. To be set after
    /// <see cref="ShowMessage"/>, which resets it.
    /// </summary>
    public bool WaitsForPlayer { get; set; }

    /// <summary>Grows with each message, so that its sender knows whether it is still the one that is read.</summary>
    public int ShowGeneration { get; private set; }

    /// <summary>The message that ended by itself last; 0 for none.</summary>
    public int CompletedGeneration { get; private set; }

    Group Group => canvasGroup ??= Object.Need<Group>();

    /// <param name="message">What is read, or the key of a text.</param>
    public void ShowMessage(
        string message,
        float? displaySeconds = null,
        bool waitForClick = false,
        Action? onComplete = null
    )
    {
        _routine?.Stop();
        ShowGeneration++;
        CompletedGeneration = 0;
        _onComplete = onComplete;
        _waitForClick = waitForClick;
        _pointerClickableAfterUnscaledTime = _endsAt = 0;
        IsShowing = true;
        WaitsForPlayer = false;
        Object.IsOn = true;
        _routine = Run(Co_Show(message, displaySeconds ?? DefaultDisplayHold));
    }

    /// <summary>Hides the message at once, without calling its callback.</summary>
    public void HideImmediate()
    {
        _routine?.Stop();
        _onComplete = null;
        IsShowing = false;
        CompletedGeneration = 0;
        SetVisible(0, takesTaps: false);
        messageText.Value = "";
    }

    /// <summary>
    /// Ignores taps until that moment. To be called after <see cref="ShowMessage"/>, which resets it.
    /// </summary>
    public void SetPointerClickableAfter(double unscaledTime) => _pointerClickableAfterUnscaledTime = unscaledTime;

    /// <summary>
    /// Keeps the message for at least so long from now on. If it is tapped before that, it goes at the end of this
    /// time.
    /// </summary>
    public void StayFor(float seconds) => _endsAt = Math.Max(_endsAt, Clock.RealTime + seconds);

    public bool IsShowingGeneration(int generation) => IsShowing && generation == ShowGeneration;

    public bool IsGenerationCompleted(int generation) => generation != 0 && generation == CompletedGeneration;

    protected override void Created()
    {
        tap.Clicked += Tap;
        SetVisible(0, takesTaps: false);
    }

    protected override void Disabled()
    {
        // The routine that ends the message stops now, so the message would stay for ever when this is switched on
        // again.
        if (IsShowing)
            HideImmediate();
    }

    protected override void Click(Pointer pointer) => Tap();

    void Tap()
    {
        if (Clock.IsRealOver(_pointerClickableAfterUnscaledTime))
            _waitForClick = false;
    }

    IEnumerator Co_Show(string message, float hold)
    {
        bool waits = _waitForClick;
        Write(message);
        SetVisible(0, waits);
        isPressable = tap.isPressable = false;
        yield return null;
        yield return Group.Co_Fade(0, 1, DefaultFadeSeconds);
        if (waits)
        {
            // The message comes unasked, perhaps while the player is still clicking in a fight.
            var shown = new ShownSince();
            yield return Wait.Until(() => shown.TakesPresses);
            isPressable = tap.isPressable = true;
            // The sign that asks for a tap is shown only when a tap would end the message at once.
            yield return Wait.Until(() => Clock.IsRealOver(Math.Max(_endsAt, _pointerClickableAfterUnscaledTime)));
            waitsForTap.Object.IsOn = _waitForClick;
        }
        if (WaitsForPlayer)
            yield return Wait.Until(() => Game.Application.HasFocus);
        if (waits)
            yield return Wait.While(() => _waitForClick);
        else if (hold > 0)
        {
            StayFor(hold);
            yield return Wait.Until(() => Clock.IsRealOver(_endsAt));
        }
        yield return Group.Co_Fade(1, 0, DefaultFadeSeconds);
        SetVisible(0, takesTaps: false);
        IsShowing = false;
        CompletedGeneration = ShowGeneration;
        Action? told = _onComplete;
        _onComplete = null;
        told?.Invoke();
    }

    void Write(string message)
    {
        if (IsKey(message) && Game.Of<Texts>().Find(message) is not null)
            messageText.Show(message);
        else
            messageText.Value = message;
    }

    void SetVisible(float alpha, bool takesTaps)
    {
        Group.alpha = alpha;
        Group.isLocked = !takesTaps;
        Group.letsThrough = !takesTaps;
        waitsForTap.Object.IsOn = false;
    }

    /// <summary>Keys of texts have neither spaces nor Korean letters.</summary>
    static bool IsKey(string message)
    {
        foreach (char letter in message)
            if (
                char.IsWhiteSpace(letter)
                || letter
                    is (>= '\u1100' and <= '\u11FF')
                        or (>= '\u3130' and <= '\u318F')
                        or (>= '\uAC00' and <= '\uD7A3')
            )
                return false;
        return message.Length > 0;
    }
}
