using System.Collections;
using Engine;

/// <summary>
/// A caption of two lines, a region and a floor. Their letters come one by one, stay for a while and go again, in real
/// time.
/// </summary>
public sealed class TA_AppearWaitDisappear : Component
{
    public Typewriter? regionTypewriter,
        floorTypewriter;

    /// <summary>The shadows of the two lines. They are left out where the text has an outline.</summary>
    public Typewriter? regionShadowTypewriter,
        floorShadowTypewriter;

    /// <summary>How long the letters may take at most to come, and to go.</summary>
    public float timeoutEachPhase = 3;

    Routine? _playing;

    public bool IsPlaying => _playing is { HasEnded: false };

    /// <summary>How long it takes until all letters of the newest caption are there.</summary>
    public float TypingSeconds => regionTypewriter?.TypingSeconds ?? 0;

    /// <summary>Replaces a caption that is still shown.</summary>
    public void Play(string regionText, string floorText, float holdSec)
    {
        Object.ActivatePath();
        StopRoutines();
        _playing = Run(Co_Play(regionText, floorText, holdSec));
    }

    public void Play(string msg, float holdSec) => Play(msg, "", holdSec);

    IEnumerator Co_Play(string regionText, string floorText, float holdSec)
    {
        SetVisible(true);
        regionTypewriter?.ShowText(regionText);
        regionShadowTypewriter?.ShowText(regionText);
        floorTypewriter?.ShowText(floorText);
        floorShadowTypewriter?.ShowText(floorText);
        yield return RegionWritten();
        if (holdSec > 0)
            yield return Wait.RealSeconds(holdSec);
        foreach (
            Typewriter? typewriter in (Typewriter?[])
                [regionTypewriter, regionShadowTypewriter, floorTypewriter, floorShadowTypewriter]
        )
            if (typewriter?.Object.Get<Text>() is { Value.Length: > 0 })
                typewriter.StartDisappearingText();
        yield return RegionWritten();
        SetVisible(false);
    }

    Wait RegionWritten() => Wait.While(() => regionTypewriter is { IsRunning: true }, timeoutEachPhase);

    void SetVisible(bool visible)
    {
        var group = Object.Need<Group>();
        group.alpha = visible ? 1 : 0;
        group.isLocked = true;
        group.letsThrough = true;
    }
}
