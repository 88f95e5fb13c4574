using Engine;

/// <summary>Before each blow it shows where that will land, and winds up until then. What was shown is what is hit.</summary>
public partial class Enemy
{
    /// <summary>The end of a wind-up, which is as quick as the blow.</summary>
    const float StrikeSeconds = 0.07f;

    const string DangerTemplate = "danger-area";

    readonly List<Ref<SceneObject>> _warnings = [];
    TargetingResult? _aim;
    Routine? _windUp;

    protected override float SecondsOf(AttackData attack) =>
        WindUpSeconds(attack) is > 0 and var windUp && ClipOf(attack) is { } clip ? windUp + (clip.Length - BlowAt(clip)) / Sound(EffectiveAttackVelocity) : base.SecondsOf(attack);

    protected override void ShowAttack(AttackData attack, float seconds)
    {
        base.ShowAttack(attack, seconds);
        _aim = FindAim(attack);
        if (WindUpSeconds(attack) is not (> 0 and var windUp) || ClipOf(attack) is not { } clip || Animator is not { } animator) return;
        ShowDanger(attack, windUp + FlightSeconds(attack));
        float velocity = animator.Speed, strike = Math.Min(StrikeSeconds, BlowAt(clip));
        if (windUp * velocity <= BlowAt(clip)) return;
        animator.Speed = (BlowAt(clip) - strike) / (windUp - strike / velocity);
        _windUp = After(windUp - strike / velocity, () => animator.Speed = velocity);
    }

    protected override TargetingResult? AimOf(AttackData attack) => attack == activeMainAttack ? _aim : null;

    protected override void LetGo(AttackData attack)
    {
        // They run out by themselves, also when what it throws is still on its way.
        _warnings.Clear();
        base.LetGo(attack);
    }

    protected override void ClearAttackSequence()
    {
        base.ClearAttackSequence();
        _windUp?.Stop();
        (_windUp, _aim) = (null, null);
        foreach (Ref<SceneObject> warning in _warnings)
            if (warning.Now is { } shown) Pool.Return(shown);
        _warnings.Clear();
    }

    void ShowDanger(AttackData attack, float seconds)
    {
        if (Game.Find<Content>()?.Find<Template>(DangerTemplate) is not { } danger) return;
        TargetingResult? cells = attack.visualData.visualTargetingModule is { } seen ? seen.FindTargets(AimingContext) : _aim;
        for (int i = 0; i < cells?.Positions?.Count; i++)
        {
            SceneObject shown = Pool.Get(danger, new(cells.Positions[i].X, cells.Positions[i].Y));
            shown.Get<DangerArea>()?.Last(seconds);
            _warnings.Add(shown);
        }
    }

    /// <summary>Only places: whoever is meant himself is followed.</summary>
    TargetingResult? FindAim(AttackData attack) => attack.targetingModule?.FindTargets(AimingContext) is { Type: TargettingType.Position } found ? found : null;

    TargetingContext AimingContext => new(Object, (aiMachine?.blackBoard?.nearEenmyCharacter ?? this).Object, GetAttackOriginWorldPosition());

    /// <summary>From the first sign to the moment at which it lets go. Haste shortens it.</summary>
    float WindUpSeconds(AttackData attack) => Math.Max(0, attack.warningSeconds - FlightSeconds(attack)) * data.AttackSpeed / Sound(EffectiveAttackVelocity);

    /// <summary>What is thrown high can be seen coming, so that its flight belongs to the warning.</summary>
    static float FlightSeconds(AttackData attack) => attack.behaviorModule is ParabolicBehaviorModule ? attack.behaviorDuration : 0;

    static float BlowAt(Clip clip)
    {
        foreach (ClipEvent moment in clip.Events)
            if (moment.Raise == BlowWord) return moment.At;
        return 0;
    }
}
