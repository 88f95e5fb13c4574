using System.Numerics;
using Engine;

/// <summary>
/// Shows the pad as soon as a finger steers, and hides it with the first key, or click into the room. While it is there
/// the camera keeps the room clear of it. The next game begins the same way. Players with keys or a mouse see it only
/// when it shows a better way, and then it is small.
/// </summary>
public sealed class PadOnDemand : Component
{
    const string ShownKey = "control_pad_shown";
    const float SignPart = 0.45f;

    public required VirtualController virtualController;
    public required ControllerAppearance appearance;
    public required Box keys;

    bool _isWanted;

    protected override void Created()
    {
        _isWanted = Game.Of<KeyValueStore>().GetInt(ShownKey) == 1;
        keys.Object.IsOn = _isWanted;
    }

    protected override void Enabled()
    {
        Game.Of<Input>().PointerDown += Touch;
        Game.Of<PlayerInputAction>().Pressed += PressKey;
    }

    protected override void Disabled()
    {
        Game.Of<Input>().PointerDown -= Touch;
        Game.Of<PlayerInputAction>().Pressed -= PressKey;
        MakeRoom(null);
    }

    protected override void LateUpdate()
    {
        keys.Object.IsOn = _isWanted || virtualController.ShowsBetterWay;
        appearance.ShowPart(_isWanted ? 1 : SignPart);
        MakeRoom(keys.Object.IsOn ? keys.AreaOnCanvas : null);
    }

    /// <summary>
    /// Shows the pad when a finger steers, and hides it when the mouse does, but not when they only press a button.
    /// </summary>
    void Touch(int pointer, Vector2 place)
    {
        bool isOnPad = keys.Object.IsActive && keys.AreaOnCanvas.Contains(place),
            isInRoom = !Game.Screens.Covers(place);
        if (pointer != InputEvent.Mouse && (isOnPad || isInRoom))
            Want(true);
        else if (pointer == InputEvent.Mouse && isInRoom && !isOnPad)
            Want(false);
    }

    void PressKey() => Want(false);

    void Want(bool isWanted)
    {
        if (_isWanted == isWanted)
            return;
        _isWanted = isWanted;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(ShownKey, isWanted ? 1 : 0);
        store.FlushSoon();
    }

    static void MakeRoom(Area? thumb)
    {
        if (CameraController.TryGetInstance(out CameraController? camera))
            camera.Thumb = thumb;
    }
}
