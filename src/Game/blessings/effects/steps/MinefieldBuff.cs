/*
 * Lays mines on free cells when the hero enters a room with living enemies, and explodes those on
 * a cell he arrives at. Lay fills _mines, Trigger takes mines out one by one, and Clear empties
 * the list on leaving the room or at the end of the effect. Each entry pairs the rolled strength
 * with the pooled object that shows the mine.
 */
using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class MinefieldBuff : BlessBuff
{
    public required AttackData explosionAttackData;
    public required Template mineVisual;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMinefieldEffect(player, instance, this);
}

/// <summary>Puts mines into rooms with enemies. Only the hero's own steps set them off.</summary>
public sealed class ActiveMinefieldEffect(Player player, BlessInstance instance, MinefieldBuff buff)
    : BlessingEffect(player, instance)
{
    static readonly Vector2 _duplicateVisualOffset = new(0.2f, -0.1f);

    readonly Summoner _summoner = new(player, instance);
    readonly List<Mine> _mines = [];
    /// <summary>
    /// Read when a mine explodes, so a change also affects mines already laid; _count matters only
    /// at the next laying.
    /// </summary>
    float _damageRate;
    int _count;

    protected override void Begin()
    {
        OnArrival(Trigger);
        OnRoomEnter(Lay, alsoResumed: true);
        OnRoomExit(Clear);
        AtEnd(Clear);
    }

    protected override void RecalculateStats()
    {
        _damageRate = ValueOf(BlessTag.Power);
        _count = CountOf(BlessTag.Scale);
    }

    void Lay()
    {
        // Comes before the checks, so old mines go even if no new ones are laid.
        Clear();
        if (
            Hero.IsDie
            || GameManager.Instance.CurrentRoom is not { IsAlive: true } room
            || room.GetAliveEnemyCount() < 1
        )
            return;
        foreach (Grid cell in PickFreeCells(room, _count))
            _summoner.BringAtOnce(
                (strength, isDuplicate) => Lay(cell, strength, isDuplicate ? _duplicateVisualOffset : default)
            );
    }

    void Lay(Grid cell, float strength, Vector2 aside)
    {
        SceneObject seen = Pool.Get(buff.mineVisual, new Vector2(cell.x, cell.y) + aside);
        seen.LocalScale = new(SummonKarmaPerformance.GetVisualScaleMultiplier(strength));
        _mines.Add(new(cell, strength, seen));
    }

    /// <summary>
    /// FindAll copies the matches, so _mines may change during the loop. Remove returns false for a
    /// mine that Clear has already taken, and that one doesn't explode.
    /// </summary>
    void Trigger(Grid reached)
    {
        // An explosion may clear the room, which removes the other mines.
        foreach (Mine mine in _mines.FindAll(mine => mine.Cell == reached))
            if (_mines.Remove(mine))
                Explode(mine);
    }

    /// <summary>
    /// Expects a mine already taken out of _mines, or Clear could return its visual a second time.
    /// Strength scales the damage: 1.5 with a rate of 2 passes 3 to ReplaceDamage.
    /// </summary>
    void Explode(Mine mine)
    {
        Pool.Return(mine.Seen.Now);
        Hero.AttackSystem.GenerateAttack(
            buff.explosionAttackData,
            Hero,
            ReplaceDamage(buff.explosionAttackData, mine.Strength * _damageRate),
            new([mine.Cell.vector3Pos])
        );
        Sfx.PlayAt(SfxId.Blessing_Nova, new(mine.Cell.x, mine.Cell.y));
        FlashIcon();
    }

    void Clear()
    {
        foreach (Mine mine in _mines)
            Pool.Return(mine.Seen.Now);
        _mines.Clear();
    }

    /// <param name="Strength">Rolled when the mine was laid.</param>
    sealed record Mine(Grid Cell, float Strength, Ref<SceneObject> Seen);
}
