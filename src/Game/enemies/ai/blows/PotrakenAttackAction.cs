using Engine;

/// <summary>
/// The Potraken attacks with one of its tentacles, with almost all of them, or with one after the other.
/// </summary>
public sealed class PotrakenAttackAction : ActionSO
{
    /// <summary>In percent. The sweep gets the rest.</summary>
    public int columnAttackChance = 40,
        wideAttackChance = 30;

    public override void EnterAction(StateMachine machine)
    {
        if (machine.Owner is not EnemyPotraken { ThisGrid: { } own } boss)
            return;
        IChance chance = Game.Of<IChance>();
        Vector2Int target = machine.blackBoard.nearEenmyCharacter?.ThisGrid is { } cell ? cell.pos - own.pos : default;
        int roll = chance.Next(0, 100);
        if (roll < columnAttackChance)
            boss.CastColumnAttack(new(Math.Clamp(target.x, -EnemyPotraken.HalfWidth, EnemyPotraken.HalfWidth), -1));
        else if (roll < columnAttackChance + wideAttackChance)
            boss.CastWidePillarAttack(EnemyPotraken.PickRandomWidePillarExcludeNearPlayer(target));
        else
            boss.CastSweepAttack(new(0, -1), isLeft: chance.Next(0, 2) == 0);
    }
}
