using Engine;

/// <summary>
/// Lets the clips of a character warn of its blow by a rim around it, and shake the camera. The blow itself it hears
/// without this.
/// </summary>
public sealed class AnimationFlagReceiver : Component
{
    /// <summary>For a warning whose clip ended too soon.</summary>
    const float InterruptedSeconds = 0.1f;

    static readonly Color _white = Color.White,
        _red = new(1, 0, 0),
        _none = new(0, 0, 0, 0);

    Character? _character;
    AttackSystem _attacks = null!; // Both are found when it is created.
    Animator _animator = null!;
    bool _warns;

    protected override void Created()
    {
        _character = Object.GetInParents<Character>(alsoInactive: true);
        _attacks = Object.Need<AttackSystem>();
        _animator = Object.GetInChildren<Animator>(alsoInactive: true)!; // Each enemy has one in its file.
        _animator.On("warn", OnChangeColorOverTime);
        _animator.On("calm", OnResetColor);
        _animator.On("shake", ShakeCameraWithIntensityAndDuration);
        _animator.Entered += StopWarning;
    }

    protected override void Disabled() => _warns = false;

    public void ShakeCamera() => _attacks.ShakeCamera();

    public void ShakeCameraWithIntensity(float intensity) => _attacks.ShakeCameraWithIntensity(intensity);

    public void ShakeCameraWithIntensityAndDuration(ClipEvent shake) =>
        _attacks.ShakeCameraWithIntensityAndDuration(shake.Value, shake.Seconds);

    public void OnChangeColorOverTime(float seconds)
    {
        _warns = true;
        // A wind-up that takes longer warns longer.
        if (_animator is { Speed: > 0 and < 1 and var speed })
            seconds /= speed;
        _character?.ChangeOutLineColorForEnemy(_white, _red, seconds, restore: false);
    }

    public void OnResetColor(float seconds)
    {
        _warns = false;
        _character?.ChangeOutLineColorForEnemy(_red, _none, seconds, restore: false);
    }

    /// <summary>Somebody stunned would stay red.</summary>
    void StopWarning(AnimatorState next)
    {
        if (_warns)
            OnResetColor(InterruptedSeconds);
    }
}
