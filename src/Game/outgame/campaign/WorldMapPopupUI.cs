using System.Collections;
using Engine;

/// <summary>The world map. It lies on the canvas of the covers and is no popup of the stack.</summary>
public partial class WorldMapPopupUI : Component
{
    const float FadeSeconds = 0.2f;

    public Group? canvasGroup;

    Routine? _fade;

    public void Close()
    {
        if (!Object.IsActive || _fade is { HasEnded: false }) return;
        if (canvasGroup is null) Object.IsOn = false;
        else _fade = Run(Co_Close(canvasGroup));
    }

    IEnumerator Co_Close(Group group)
    {
        for (double start = Clock.RealTime; !Clock.IsRealOver(start + FadeSeconds);)
        {
            yield return null;
            group.alpha = 1 - Math.Clamp((float)(Clock.RealTime - start) / FadeSeconds, 0, 1);
        }
        group.alpha = 0;
        Object.IsOn = false;
    }
}
