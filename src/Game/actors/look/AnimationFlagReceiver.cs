using Engine;

/// <summary>
/// Shows a rim of light around a character when its clips warn of a blow, and for a moment after it has hurt the hero.
/// It also lets clips shake the camera.
/// </summary>
public sealed class AnimationFlagReceiver : Component
{
    /// <summary>How many seconds the warning takes to fade when its clip was cut short.</summary>
    const float InterruptedSeconds = 0.1f;

    /// <summary>
    /// How many seconds the rim stays around the one who has hurt the hero. Players look at the hero first, and only
    /// then who it was.
    /// </summary>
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
        if (Owner is Enemy { CurrentWindUpSeconds: > 0 and var windUp })
            seconds = windUp;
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
