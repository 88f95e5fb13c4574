using System.Collections;
using Engine;

/// <summary>Draws all eyes to the hero who dies: time goes slowly, and the camera comes near.</summary>
public sealed class DyingMoment : Component
{
    public required float seconds,
        slowness,
        zoom,
        zoomBackSeconds;

    /// <summary>
    /// The hero himself falls at the usual speed. The camera stays near until the question is answered.
    /// </summary>
    public IEnumerator Co_Show(SceneObject sprite, IEnumerator question)
    {
        sprite.UsesRealTime = true;
        Clock.Slow(this, slowness);
        bool wasFollowing = false;
        if (GameManager.MainCameraFollow is { } near)
        {
            wasFollowing = near is { isFollowing: true, FixedWorldPosition: null };
            near.ZoomTo(zoom, seconds / 2);
            // A camera that follows stays inside the room, and wouldn't show a hero who falls at a wall.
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
            sprite.UsesRealTime = false;
        }
    }
}
