using System.Numerics;
using Engine;

/// <summary>The pad is there while finger or mouse steers, and goes with the first key unless it has something to tell. The room then makes way for it.</summary>
public sealed class PadOnDemand : Component
{
    public required VirtualController virtualController;
    public required Box keys;

    protected override void Created() => keys.Object.IsOn = false;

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
        if (virtualController.ShowsBetterWay) keys.Object.IsOn = true;
        MakeRoom(keys.Object.IsOn ? keys.AreaOnCanvas : null);
    }

    /// <summary>Whoever presses a button steers nobody, and the pad must not come between.</summary>
    void Touch(int pointer, Vector2 place)
    {
        if (!Game.Screens.Covers(place)) keys.Object.IsOn = true;
    }

    void PressKey(Vector2 way)
    {
        if (!keys.Object.IsOn) return;
        virtualController.AbortDirectionalInput();
        keys.Object.IsOn = virtualController.ShowsBetterWay;
    }

    static void MakeRoom(Area? thumb)
    {
        if (CameraController.TryGetInstance(out CameraController? camera)) camera.Thumb = thumb;
    }
}
