using System.Numerics;
using Engine;

/// <summary>
/// The pad is there while a finger steers, and goes with the first key. The room then makes way for it. Whoever has
/// steered with it finds it there when he comes back. Keys and mouse do without it, unless it has something to tell.
/// </summary>
public sealed class PadOnDemand : Component
{
    const string ShownKey = "control_pad_shown";

    public required VirtualController virtualController;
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
        Game.Of<PlayerInputAction>().Move.Began += PressKey;
    }

    protected override void Disabled()
    {
        Game.Of<Input>().PointerDown -= Touch;
        Game.Of<PlayerInputAction>().Move.Began -= PressKey;
        MakeRoom(null);
    }

    protected override void LateUpdate()
    {
        keys.Object.IsOn = _isWanted || virtualController.ShowsBetterWay;
        MakeRoom(keys.Object.IsOn ? keys.AreaOnCanvas : null);
    }

    /// <summary>Shows the pad to a finger that steers. One that presses a button wants none.</summary>
    void Touch(int pointer, Vector2 place)
    {
        bool steers = !Game.Screens.Covers(place) || keys.Object.IsActive && keys.AreaOnCanvas.Contains(place);
        if (pointer != InputEvent.Mouse && steers)
            Want(true);
    }

    void PressKey(Vector2 way)
    {
        if (keys.Object.IsOn)
            virtualController.AbortDirectionalInput();
        Want(false);
    }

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
