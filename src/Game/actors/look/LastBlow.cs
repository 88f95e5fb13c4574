using System.Collections;
using Engine;

/// <summary>
/// Stops the game for a moment at the blow that kills the hero. Only he and his attacker keep their colours, so that
/// the player knows what to beware of next time.
/// </summary>
public sealed class LastBlow : Component
{
    public required float seconds;
    public required Template veil;

    /// <param name="striker">Null when the blow came from nobody who can be shown.</param>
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
