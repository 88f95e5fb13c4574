namespace Engine;

/// <summary>
/// What a button looks like: pressed, its face sinks, and so do icon and text; locked, it turns grey.
/// </summary>
public sealed class ButtonFace : Component
{
    public Picture? pressed,
        disabled;

    /// <summary>What lies on the button and sinks with it.</summary>
    public Box? content;

    /// <summary>Replaces the picture of <see cref="content"/>.</summary>
    public Picture? icon;
    public float sink = 8;

    Image _image = null!; // Created finds both.
    Button _button = null!;
    Picture? _normal,
        _shown;

    /// <summary>Looks locked, but can be pressed, and then tells why it refuses.</summary>
    public bool OnlyRefuses { get; set; }

    protected override void Created()
    {
        _image = Object.Need<Image>();
        _normal = _shown = _image.picture;
        if (icon is not null)
            content!.Object.Need<Image>().picture = icon; // A face that is given an icon has a place for it.
        _button = Object.NeedInParents<Button>();
    }

    /// <summary>
    /// A button that has closed its own screen would otherwise still look pressed when the screen comes back.
    /// </summary>
    protected override void Enabled() => Show();

    protected override void LateUpdate() => Show();

    void Show()
    {
        bool isDown = _button.IsHeldDown && _button.CanBePressed;
        // Somebody else, such as a switch that is on, has given it another picture: that is its look at rest.
        if (_image.picture != _shown)
            _normal = _image.picture;
        _image.picture = _shown =
            !_button.isPressable || OnlyRefuses ? disabled ?? _normal
            : isDown ? pressed ?? _normal
            : _normal;
        if (content is not null)
            content.Shift = new(0, isDown ? -sink : 0);
    }
}
