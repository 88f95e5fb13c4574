using System.Numerics;
using Engine;

/// <summary>What companions of the hero wait for, each on a number key.</summary>
public sealed class CompanionEvents : Tryout
{
    const int Column = 4, Row = 6;

    public required Template altar;
    public required AttackData shot;

    SceneObject? _altar;

    static Player? Hero => GameManager.Instance?.ActivePlayer;

    protected override void Created()
    {
        On("strike critically", Key.Digit0, StrikeCritically);
        On("raise an altar", Key.Digit6, RaiseAltar);
        On("shoot at the hero", Key.Digit7, Shoot);
        On("use the skill", Key.Digit8, () => Hero?.AttackSystem?.onActiveSkillComplete?.Invoke());
        On("charge the skill", Key.Digit9, () => Hero?.thisController?.AddChargeProgress(0.5f));
    }

    void RaiseAltar()
    {
        if (_altar is not null || GameManager.Instance?.CurrentRoom is not { roomData: { } data } room) return;
        _altar = altar.Copy(room.Object);
        _altar.Position = new(Column, Row);
        _altar.Get<Alter>()?.Initialize(GridRepository.Instance?.GetGridAt(Column, Row));
        EventManager.Instance?.OnRoomEnter?.Invoke(data);
    }

    /// <summary>To the right, where somebody stands.</summary>
    static Enemy? Foe => Hero?.ThisGrid is { } cell ? GridRepository.Instance?.GetGridAt(cell.x + 1, cell.y)?.GridEntity as Enemy : null;

    void StrikeCritically()
    {
        if (Hero is { AttackSystem: { } attacks, normalAttack: { } blow } && Foe is { } foe) attacks.OnTargetHit(foe.HealthSystem, blow, default, default, [new(this, BonusType.OnetimeCritical, 0)]);
    }

    void Shoot()
    {
        if (Hero is not { } hero || Foe is not { AttackSystem: { } attacks } foe) return;
        Vector3 place = new(hero.Object.Position, 0);
        attacks.CreateModuleExecutor(shot, foe, hero.Object, place, place + 3 * Vector3.UnitX);
    }
}
