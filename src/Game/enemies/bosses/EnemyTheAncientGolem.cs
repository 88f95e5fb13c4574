/*
 * Protects the boss with a shield that lasts as long as he has hands. CallHands raises it and
 * starts Co_CallHands, which places both hands and has Greet enter them in _hands. Update watches
 * that group, drops the shield once it is empty, and calls the hands a second time when his health
 * is low enough. While the shield is on, Refuse turns hits away and PerformAttackAction turns down
 * his normal attacks.
 */
using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>A boss who can't be hurt while one of his hands lives and keeps up his shield.</summary>
public sealed class EnemyTheAncientGolem : EnemyBoss
{
    // These two attacks have sounds of their own.
    const string RowName = "Attack_Ancient_NormalRow",
        ColumnName = "Attack_Ancient_NormalCol";
    const int Hands = 2,
        FarthestFromPlace = 5;

    public required SceneObject shield;

    /// <summary>Where his hands appear, relative to his own cell.</summary>
    public Vector2Int leftHandOffset = new(-3, -1),
        rightHandOffset = new(3, -1);

    readonly Guards _hands;
    Routine? _calling,
        _fire;
    bool _isPhaseTwo;

    public EnemyTheAncientGolem() => _hands = new(this);

    public bool IsShieldOn { get; private set; }

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        // Reset so that a boss who is initialized again can call his second pair of hands again.
        _isPhaseTwo = false;
        CallHands();
        return true;
    }

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    ) =>
        !(IsShieldOn && attackData is { isNormalAttack: true })
        && base.PerformAttackAction(attackData, onAttackStart, onAttackComplete, onAttackTiming);

    public override void OnAttackTiming()
    {
        // Read before the base call, so nothing that call does to the attack in hand can change
        // which sounds are played.
        AttackData? attack = AttackInHand;
        base.OnAttackTiming();
        if (attack?.Name is not (RowName or ColumnName))
            return;
        PlayBossPatternSfx("AncientGolem.attack.ready");
        // One field holds the pending sound, so a new attack replaces the "fire" sound of the one
        // before.
        _fire?.Stop();
        _fire = After(attack.colliderData.SecondsToHit, () => PlayBossPatternSfx("AncientGolem.attack.fire"));
    }

    protected override void Enabled()
    {
        base.Enabled();
        HealthSystem.OnBeforeDamageTaken += Refuse;
    }

    protected override void Disabled()
    {
        HealthSystem.OnBeforeDamageTaken -= Refuse;
        _hands.Clear();
        base.Disabled();
    }

    protected override void Update()
    {
        base.Update();
        // Runs before the check for his death, so the hands are still watched when he is dead.
        _hands.Watch();
        if (IsDie)
            return;
        // The shield also ends if there was no room for either hand.
        if (IsShieldOn && _calling is not { HasEnded: false } && _hands.Count == 0)
            SetShield(false);
        if (_isPhaseTwo || HealthSystem.HealthRatio > SecondHalf)
            return;
        // Set before the call, so the second pair comes once and not in each frame at low health.
        _isPhaseTwo = true;
        CallHands();
    }

    void SetShield(bool isOn)
    {
        IsShieldOn = shield.IsOn = isOn;
        PlayBossPatternSfx(isOn ? "AncientGolem.shield.on" : "AncientGolem.shield.off");
    }

    bool Refuse(DamageInfo hit)
    {
        // Plays for each hit turned away. The result is the state of the shield itself, so hits
        // get through as soon as it is off.
        if (IsShieldOn)
            PlayBossPatternSfx("AncientGolem.blockedHit");
        return IsShieldOn;
    }

    void CallHands()
    {
        SetShield(true);
        // Ends a call still in progress, or two routines could each place a pair.
        _calling?.Stop();
        _calling = Run(Co_CallHands());
    }

    IEnumerator Co_CallHands()
    {
        // Waits until he has been introduced. Before that, his room isn't the current one yet.
        do yield return null;
        while (GameManager.Instance.onGameStop);
        using var coming = new Summoning(this, Hands, nameof(EnemyTheAncientGolem));
        // Empties the group before the new pair is added. If there is no room to summon in, it
        // stays empty and Update drops the shield.
        _hands.Clear();
        if (coming.Room is null)
            yield break;
        Call(EnemyType.TheHandL, leftHandOffset);
        Call(EnemyType.TheHandR, rightHandOffset);

        void Call(EnemyType kind, Vector2Int offset)
        {
            // With him at (10, 10), the hands are wanted at (7, 9) and (13, 9). Each takes the
            // free cell with the smallest squared distance from there, and a hand without such a
            // cell is left out while the other can still come.
            if (ThisGrid is { } own && FreeNear(own.pos + offset) is { } cell)
                coming.PlaceAll(kind, [cell], welcome: Greet);
        }
    }

    void Greet(Enemy hand)
    {
        _hands.Add(hand);
        CharacterAudio.TryPlayBossPatternSound(hand.Object, "spawn", hand.Object.Position);
    }

    static Grid? FreeNear(Vector2Int place) =>
        GridQuery
            .GetMatrixGrids(GridRepository.Instance.GetGridAt(place), FarthestFromPlace + 1, Summoning.IsFree)
            .MinBy(cell => (cell.x - place.x) * (cell.x - place.x) + (cell.y - place.y) * (cell.y - place.y));
}
