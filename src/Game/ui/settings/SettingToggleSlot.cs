/*
 * Swaps the picture of a switch when its screen calls SetState, and squeezes it briefly if the
 * state differs from the last one; a press on the button changes nothing here.
 */
using Engine;

/// <summary>A switch of the settings. Its screen decides what it switches.</summary>
public sealed class SettingToggleSlot : Component
{
    const float Squeezed = 0.92f,
        HalfSeconds = 0.06f;

    public required Image iconImage;
    public required Picture onSprite,
        offSprite;
    public required Button button;

    bool _currentState = true;

    public void SetState(bool isOn)
    {
        if (isOn != _currentState && IsActive)
            Squeeze();
        _currentState = isOn;
        // Set even if the state is the same, so a first call with true also puts its picture in
        // place.
        iconImage.picture = isOn ? onSprite : offSprite;
    }

    void Squeeze()
    {
        SceneObject face = iconImage.Object;
        Game.Tweens.Kill(this);
        Game.Tweens.Sequence(this)
            .Append(face.ScaleTo(Squeezed, HalfSeconds))
            .Append(face.ScaleTo(1, HalfSeconds))
            .InRealTime();
    }
}
