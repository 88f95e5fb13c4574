/*
 * Takes a copy from the pool and gives it the figure's present look; the caller then fades it
 * through Show and returns it.
 */
using System.Numerics;
using Engine;

/// <summary>A pale, glowing copy of a figure in its present pose.</summary>
public static class Ghost
{
    const float Strength = 0.4f,
        Glow = 0.8f;
    static readonly Color _light = new(0.45f, 0.9f, 1);

    public static Figure Of(Figure seen, Template ghost, Vector2 place)
    {
        SceneObject shown = Pool.Get(ghost, place);
        var copy = shown.Need<Figure>();
        shown.LocalScale = seen.Object.LocalScale;
        copy.picture = seen.picture;
        copy.Pose = seen.Pose;
        copy.order = seen.order - 1;
        copy.flash = Glow;
        copy.flashColor = _light;
        // A pooled copy may still be at zero alpha from its last fade, so it starts again at 0.4.
        Show(copy, 1);
        return copy;
    }

    /// <param name="part">From 0 to 1.</param>
    public static void Show(Figure ghost, float part) => ghost.tint = Color.White.WithAlpha(Strength * part);
}
