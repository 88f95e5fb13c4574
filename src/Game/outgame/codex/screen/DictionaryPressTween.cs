/*
 * Compares the button's state with the last one seen at each LateUpdate and starts a tween only on
 * a change, so holding it down doesn't restart the motion.
 */
using Engine;

/// <summary>Shrinks a button a little while it is pressed.</summary>
public sealed class DictionaryPressTween : Component
{
    const float PressedScale = 0.95f,
        DownSeconds = 0.07f,
        BackSeconds = 0.18f;

    Tween? _tween;
    bool _isDown;

    Button Button => field ??= Object.Need<Button>();

    protected override void LateUpdate()
    {
        // A held button that can no longer be pressed counts as released and grows back.
        bool isDown = Button is { IsHeldDown: true, CanBePressed: true };
        if (isDown == _isDown)
            return;
        _isDown = isDown;
        _tween?.Kill();
        _tween = Object
            .ScaleTo(isDown ? PressedScale : 1, isDown ? DownSeconds : BackSeconds)
            .With(isDown ? Ease.OutQuad : Ease.OutBack);
    }

    protected override void Disabled()
    {
        // A killed tween would leave the scale somewhere on its way, so it is reset here.
        _tween?.Kill();
        _isDown = false;
        Object.LocalScale = new(1);
    }
}
