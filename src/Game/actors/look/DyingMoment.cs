using System.Collections;
using Engine;

/// <summary>All eyes on the one who falls: time goes slowly, and the camera comes near.</summary>
public sealed class DyingMoment : Component
{
    public required float seconds,
        slowness,
        zoom,
        zoomBackSeconds;

    /// <summary>The one who falls doesn't do it slowly. The camera stays until he has his answer.</summary>
    public IEnumerator Co_Show(SceneObject sprite, IEnumerator question)
    {
        sprite.UsesRealTime = true;
        Clock.Slow(this, slowness);
        bool wasFollowing = false;
        if (GameManager.MainCameraFollow is { } near)
        {
            wasFollowing = near is { isFollowing: true, FixedWorldPosition: null };
            near.ZoomTo(zoom, seconds / 2);
            // Following, it would stay inside the room and leave out whoever falls at a wall.
            if (wasFollowing)
                near.MoveToWorldPosition(Object.Position, seconds / 2);
        }
        try
        {
            yield return Wait.RealSeconds(seconds);
            Clock.Release(this);
            yield return question;
        }
        finally
        {
            Clock.Release(this);
            if (GameManager.MainCameraFollow is { IsActive: true } camera)
            {
                camera.isFollowing |= wasFollowing;
                camera.RestoreZoom(zoomBackSeconds);
            }
            if (sprite.IsAlive)
                sprite.UsesRealTime = false;
        }
    }
}
