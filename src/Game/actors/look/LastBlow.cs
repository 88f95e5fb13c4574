using System.Collections;
using Engine;

/// <summary>
/// The blow that fells the hero stands still for a moment. Only he and who struck him keep their colours, so he knows
/// what to beware of next time.
/// </summary>
public sealed class LastBlow : Component
{
    public required float seconds;
    public required Template veil;

    /// <param name="striker">Null when nobody is to be seen.</param>
    public IEnumerator Co_Stand(SceneObject? striker)
    {
        RoomVeil dark = veil.Copy(null, Object.Position).Need<RoomVeil>();
        dark.Raise(Object);
        if (striker is { IsAlive: true, IsActive: true })
            dark.Raise(striker);
        Clock.Pause(this);
        try
        {
            yield return Wait.RealSeconds(seconds);
        }
        finally
        {
            Clock.Release(this);
            if (dark.IsAlive)
                dark.Leave();
        }
    }
}
