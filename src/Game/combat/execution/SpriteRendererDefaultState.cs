/*
 * Copies a sprite's switches, picture, colours and outline at the moment of construction, when the
 * field initializers read the renderer. It must therefore be created before an attack changes the
 * sprite; GiveBack then writes those values back, and can do so repeatedly.
 */
using Engine;

/// <summary>Everything that attacks may change on a sprite, as its template has it.</summary>
public readonly record struct SpriteRendererDefaultState(Sprite Renderer)
{
    readonly (bool, bool) _isOn = (Renderer.Object.IsOn, Renderer.IsOn);
    readonly (Picture?, bool, int, float) _picture = (Renderer.picture, Renderer.mirror, Renderer.order, Renderer.lit);
    readonly (Color, Color, float, Color, float, float) _colours = (
        Renderer.tint,
        Renderer.dye,
        Renderer.flash,
        Renderer.flashColor,
        Renderer.grey,
        Renderer.dissolve
    );
    readonly (float, Color) _outline = (Renderer.outlineWidth, Renderer.outlineColor);

    /// <summary>
    /// The switches come last, so a sprite that is switched on here already has its old look.
    /// </summary>
    public void GiveBack()
    {
        (Renderer.picture, Renderer.mirror, Renderer.order, Renderer.lit) = _picture;
        (Renderer.tint, Renderer.dye, Renderer.flash, Renderer.flashColor, Renderer.grey, Renderer.dissolve) = _colours;
        (Renderer.outlineWidth, Renderer.outlineColor) = _outline;
        (Renderer.Object.IsOn, Renderer.IsOn) = _isOn;
    }
}
