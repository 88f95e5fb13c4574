using Engine;

/// <summary>
/// Lets the clips of a character warn of its blow by a rim around it, and shake the camera. The blow itself it hears
/// without this. Around whoever has hurt the hero the rim stays for a moment.
/// </summary>
public sealed class AnimationFlagReceiver : Component
{
    /// <summary>Seconds in which the warning fades when its clip has ended too soon.</summary>
    const float InterruptedSeconds = 0.1f;

    /// <summary>The hero and his number are looked at first, and only then who it was.</summary>
    const float StrikerSeconds = 1;

    static readonly Color _white = Color.White,
        _red = new(1, 0, 0),
        _none = new(0, 0, 0, 0);

    bool _warns;
    double _shownUntil;

    Character Owner => field ??= Object.Need<Character>();

    public void ShakeCamera() => Owner.AttackSystem.ShakeCamera();

    public void ShakeCameraWithIntensity(float intensity) => Owner.AttackSystem.ShakeCameraWithIntensity(intensity);

    public void ShakeCameraWithIntensityAndDuration(ClipEvent shake) =>
        Owner.AttackSystem.ShakeCameraWithIntensityAndDuration(shake.Value, shake.Seconds);

    public void OnChangeColorOverTime(float seconds)
    {
        (_warns, _shownUntil) = (true, 0);
        // A wind-up that takes longer warns longer.
        if (Owner.Animator is { Speed: > 0 and < 1 and var speed })
            seconds /= speed;
        Owner.ChangeOutLineColorForEnemy(_white, _red, seconds, restore: false);
    }

    public void OnResetColor(float seconds)
    {
        _warns = false;
        if (Clock.IsOver(_shownUntil))
            Owner.ChangeOutLineColorForEnemy(_red, _none, seconds, restore: false);
    }

    protected override void Created()
    {
        Owner.Animator.On("warn", OnChangeColorOverTime);
        Owner.Animator.On("calm", OnResetColor);
        Owner.Animator.On("shake", ShakeCameraWithIntensityAndDuration);
        Owner.Animator.Entered += StopWarning;
    }

    protected override void Enabled() => Owner.AttackSystem.onAttackHit += ShowStriker;

    protected override void Disabled()
    {
        Owner.AttackSystem.onAttackHit -= ShowStriker;
        (_warns, _shownUntil) = (false, 0);
    }

    void ShowStriker(IDamageable? target, DamageInfo hit)
    {
        if (target?.Faction != Faction.Player || hit.Taken < 1)
            return;
        // Nobody overlooks a boss, and he wears rims of his own.
        if (Owner is EnemyBoss)
            return;
        // A shot that comes late ends no new warning.
        if (_warns && hit.AttackData != Owner.AttackInHand)
            return;
        _shownUntil = Clock.Time + StrikerSeconds;
        Owner.ChangeOutLineColorForEnemy(_red, _none, StrikerSeconds, restore: false);
    }

    /// <summary>Ends the warning with its clip, or a stunned character would stay red.</summary>
    void StopWarning(AnimatorState next)
    {
        if (_warns)
            OnResetColor(InterruptedSeconds);
    }
}
