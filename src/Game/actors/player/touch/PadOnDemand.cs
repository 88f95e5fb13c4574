using System.Numerics;
using Engine;

/// <summary>
/// The pad is there while a finger steers, and goes with the first key unless it has something to tell. The room then
/// makes way for it. Whoever has steered with it finds it there when he comes back. The mouse steers without it.
/// </summary>
public sealed class PadOnDemand : Component
{
    const string ShownKey = "control_pad_shown";

    public required VirtualController virtualController;
    public required Box keys;

    protected override void Created() => keys.Object.IsOn = Game.Of<KeyValueStore>().GetInt(ShownKey) == 1;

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
        if (virtualController.ShowsBetterWay)
            Show(true);
        MakeRoom(keys.Object.IsOn ? keys.AreaOnCanvas : null);
    }

    /// <summary>Whoever presses a button steers nobody, and the pad must not come between.</summary>
    void Touch(int pointer, Vector2 place)
    {
        if (pointer != InputEvent.Mouse && !Game.Screens.Covers(place))
            Show(true);
    }

    void PressKey(Vector2 way)
    {
        if (!keys.Object.IsOn)
            return;
        virtualController.AbortDirectionalInput();
        Show(virtualController.ShowsBetterWay);
    }

    void Show(bool isShown)
    {
        if (keys.Object.IsOn == isShown)
            return;
        keys.Object.IsOn = isShown;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(ShownKey, isShown ? 1 : 0);
        store.FlushSoon();
    }

    static void MakeRoom(Area? thumb)
    {
        if (CameraController.TryGetInstance(out CameraController? camera))
            camera.Thumb = thumb;
    }
}
