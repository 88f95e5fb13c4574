using Engine;

/// <summary>
/// Lets the clips of a character warn of its blow by a rim around it, and shake the camera. The blow itself it hears
/// without this.
/// </summary>
public sealed class AnimationFlagReceiver : Component
{
    /// <summary>Seconds in which the warning fades when its clip has ended too soon.</summary>
    const float InterruptedSeconds = 0.1f;

    static readonly Color _white = Color.White,
        _red = new(1, 0, 0),
        _none = new(0, 0, 0, 0);

    bool _warns;

    Character Owner => field ??= Object.Need<Character>();

    protected override void Created()
    {
        Owner.Animator.On("warn", OnChangeColorOverTime);
        Owner.Animator.On("calm", OnResetColor);
        Owner.Animator.On("shake", ShakeCameraWithIntensityAndDuration);
        Owner.Animator.Entered += StopWarning;
    }

    protected override void Disabled() => _warns = false;

    public void ShakeCamera() => Owner.AttackSystem.ShakeCamera();

    public void ShakeCameraWithIntensity(float intensity) => Owner.AttackSystem.ShakeCameraWithIntensity(intensity);

    public void ShakeCameraWithIntensityAndDuration(ClipEvent shake) =>
        Owner.AttackSystem.ShakeCameraWithIntensityAndDuration(shake.Value, shake.Seconds);

    public void OnChangeColorOverTime(float seconds)
    {
        _warns = true;
        // A wind-up that takes longer warns longer.
        if (Owner.Animator is { Speed: > 0 and < 1 and var speed })
            seconds /= speed;
        Owner.ChangeOutLineColorForEnemy(_white, _red, seconds, restore: false);
    }

    public void OnResetColor(float seconds)
    {
        _warns = false;
        Owner.ChangeOutLineColorForEnemy(_red, _none, seconds, restore: false);
    }

    /// <summary>Ends the warning with its clip, or a stunned character would stay red.</summary>
    void StopWarning(AnimatorState next)
    {
        if (_warns)
            OnResetColor(InterruptedSeconds);
    }
}
