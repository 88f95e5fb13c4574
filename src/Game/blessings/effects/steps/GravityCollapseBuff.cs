using System.Numerics;
using Engine;

public sealed class GravityCollapseBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveGravityCollapseEffect(player, instance, attacksByGrade);
}

/// <summary>
/// Enemies beside the hero are weighed down. If any stay there for long enough, the weight collapses and pulls in
/// everybody around.
/// </summary>
public sealed class ActiveGravityCollapseEffect(Player player, BlessInstance instance, AttacksByGrade attacksByGrade)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const float SecondsBetweenLooks = 0.2f;

    readonly List<Enemy> _beside = [];
    readonly List<(Ref<Enemy> Enemy, Ref<SceneObject> Weight)> _weights = [];
    BlessingClock _charge;
    float _currentChargeDuration,
        _sinceLook;

    protected override void Begin()
    {
        OnArrival(_ => Look());
        AtEnd(LetGo);
    }

    protected override void RecalculateStats() => _currentChargeDuration = ValueOf(BlessTag.Time);

    public void Update(float deltaTime)
    {
        _sinceLook += deltaTime;
        if (_sinceLook >= SecondsBetweenLooks)
        {
            _sinceLook -= SecondsBetweenLooks;
            Look();
        }
        if (_beside.Count == 0 || !_charge.Tick(deltaTime, _currentChargeDuration))
            return;
        Look();
        Collapse();
        LetGo();
    }

    /// <summary>Finds out who stands beside the hero now, and updates the weights.</summary>
    void Look()
    {
        CombatTargets.InRoom(_beside);
        for (int i = _beside.Count - 1; i >= 0; i--)
            if (!IsBeside(_beside[i]))
                _beside.RemoveAt(i);
        if (_beside.Count == 0)
        {
            LetGo();
            return;
        }
        for (int i = _weights.Count - 1; i >= 0; i--)
            if (_weights[i].Enemy.Now is not { } bearer || !_beside.Contains(bearer))
                Drop(i);
        foreach (Enemy enemy in _beside)
            if (!HasWeight(enemy))
                _weights.Add((enemy, Mark(enemy, Put(BlessEffectType.GravityCollapse, enemy.Object.Position))));
    }

    /// <summary>A large enemy counts as soon as one of its cells is beside the hero.</summary>
    bool IsBeside(Enemy enemy) => new CellSquare(Hero.ThisGrid, 1).Holds(enemy);

    void Collapse()
    {
        if (FindNearest() is not { } middle)
            return;
        Hero.AttackSystem.GenerateAttack(
            attacksByGrade.For(Instance),
            Hero,
            targetingResult: new([new Vector3(middle.Object.Position, 0)])
        );
        FlashIcon();
    }

    /// <summary>
    /// Straight neighbours come before diagonal ones; among equals, the first one to have entered the room.
    /// </summary>
    Enemy? FindNearest() =>
        _beside.MinBy(enemy =>
        {
            Vector3 way = Vector3.Abs(CellOf(enemy) - CellOf(Hero));
            return way.X + way.Y;
        });

    bool HasWeight(Enemy enemy)
    {
        foreach ((Ref<Enemy> bearer, _) in _weights)
            if (bearer.Now == enemy)
                return true;
        return false;
    }

    void LetGo()
    {
        _charge.Restart();
        _beside.Clear();
        for (int i = _weights.Count - 1; i >= 0; i--)
            Drop(i);
    }

    void Drop(int at)
    {
        Pool.Return(_weights[at].Weight.Now);
        _weights.RemoveAt(at);
    }
}
