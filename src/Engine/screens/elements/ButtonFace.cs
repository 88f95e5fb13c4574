namespace Engine;

/// <summary>
/// What a button looks like: pressed, its face sinks, and so do icon and text; locked, it turns grey.
/// </summary>
public sealed class ButtonFace : Component
{
    public Image? image;
    public Picture? pressed,
        disabled;

    /// <summary>What lies on the button and sinks with it.</summary>
    public Box? content;

    /// <summary>Over the picture that lies there.</summary>
    public Picture? icon;
    public float sink = 8;

    Picture? _normal,
        _shown;
    Touchable? _button;

    /// <summary>As grey as a locked one, but a press still tells why.</summary>
    public bool OnlyRefuses { get; set; }

    protected override void Created()
    {
        image ??= Object.Get<Image>();
        _normal = _shown = image?.picture;
        if (icon is not null && content?.Object.Get<Image>() is { } lying)
            lying.picture = icon;
        Touchable? nearest = Object.GetInParents<Touchable>(alsoInactive: true);
        // Something else may hear presses there, too.
        _button = nearest?.Object.Get<Button>() ?? nearest;
    }

    protected override void LateUpdate()
    {
        if (_button is null)
            return;
        bool isDown = _button.IsHeldDown && _button.CanBePressed;
        if (image is not null)
        {
            // Somebody else, such as a switch that is on, has given it another picture: that is its look at rest.
            if (image.picture != _shown)
                _normal = image.picture;
            image.picture = _shown =
                !_button.isPressable || OnlyRefuses ? disabled ?? _normal
                : isDown ? pressed ?? _normal
                : _normal;
        }
        if (content is not null)
            content.Shift = new(0, isDown ? -sink : 0);
    }
}
