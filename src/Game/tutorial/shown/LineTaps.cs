using System.Collections;
using Engine;

/// <summary>
/// Decides which taps end the line that a lesson shows. The player is often busy when a line appears, so a tap may have
/// been meant for an enemy or for the line before.
/// </summary>
sealed class LineTaps(TutorialManager lessons)
{
    /// <summary>A player who presses on for this long really wants to go on.</summary>
    public const float StubbornSeconds = 3;

    /// <summary>Two taps that are no further apart belong to one double click.</summary>
    const float DoubleClickSeconds = 0.25f;

    double _readableAt,
        _pictureSeenAt,
        _endedAt = double.NegativeInfinity;

    /// <summary>When the first tap on this line was refused; null while none was.</summary>
    double? _refusedAt;

    /// <summary>When the line appeared, if it may have interrupted a fight; null otherwise.</summary>
    double? _interruptedAt;

    /// <summary>False while a line or picture is so new that nobody can have read it.</summary>
    public bool IsReadable => Clock.IsRealOver(_readableAt);

    /// <summary>Whether a tap was accepted. One that came early only counts once the line is readable.</summary>
    public bool HasAccepted { get; private set; }

    public bool HasEndedLine => HasAccepted && IsReadable;

    /// <summary>
    /// True for a moment after a line has ended, so that a double click doesn't hit what was behind it.
    /// </summary>
    public bool HasJustEndedLine => !Clock.IsRealOver(_endedAt + DoubleClickSeconds);

    /// <summary>
    /// False while a tap may still be the second half of a double click on what came before the picture.
    /// </summary>
    public bool IsPictureSeen => Clock.IsRealOver(_pictureSeenAt);

    Clock Clock => lessons.Clock;

    /// <param name="isFirst">
    /// Whether it is the first line of a lesson, which may appear in the middle of a fight.
    /// </param>
    public void AwaitLine(float readingSeconds, bool isFirst)
    {
        Forget();
        Lock(readingSeconds);
        if (isFirst && !HasJustEndedLine)
            _interruptedAt = Clock.RealTime;
    }

    public void AwaitPicture(float readingSeconds)
    {
        Forget();
        Lock(readingSeconds);
        _pictureSeenAt = Clock.RealTime + DoubleClickSeconds;
    }

    /// <summary>Gives the player time to read. A tap that was accepted before counts afterwards.</summary>
    public void Lock(float readingSeconds)
    {
        _readableAt = Clock.RealTime + readingSeconds;
        _refusedAt = null;
        _interruptedAt = null;
    }

    /// <summary>Waits until a tap has ended the line or picture.</summary>
    public IEnumerator Co_Wait()
    {
        while (!HasEndedLine)
            yield return null;
        EndLine();
    }

    public void Accept() => HasAccepted = true;

    public void Forget() => HasAccepted = false;

    public void EndLine()
    {
        Forget();
        _endedAt = Clock.RealTime;
    }

    /// <summary>Judges a new tap. False when it wasn't meant for the line.</summary>
    public bool TryPass()
    {
        if (IsStillFighting())
            return false;
        if (IsReadable)
            return true;
        // The first tap that comes too early is refused. A second one counts, since some players read fast.
        _refusedAt ??= Clock.RealTime;
        if (!Clock.IsRealOver(_refusedAt.Value + DoubleClickSeconds))
            return false;
        _readableAt = Clock.RealTime;
        return true;
    }

    /// <summary>
    /// Whether the player goes on tapping without a pause, as he did before the line appeared. Where no foe is left, he
    /// has no reason to once he can have read it.
    /// </summary>
    bool IsStillFighting() =>
        _interruptedAt is { } since
        && !Clock.IsRealOver(since + StubbornSeconds)
        && !Game.Own<RestingHands>().HavePaused
        && (!IsReadable || GameManager.Instance.CurrentRoom is { HasLivingEnemies: true });
}
