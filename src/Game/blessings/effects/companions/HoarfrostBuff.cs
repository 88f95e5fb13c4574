using System.Collections;
using System.Numerics;
using Engine;

public sealed class HoarfrostBuff : BlessBuff
{
    public required int mostShards;

    /// <summary>In cells.</summary>
    public required int range;
    public required float secondsBetweenSkills;
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHoarfrostEffect(player, instance, this);
}

/// <summary>Shards of ice gather behind the hero's back, until a skill launches all of them.</summary>
public sealed class ActiveHoarfrostEffect(Player player, BlessInstance instance, HoarfrostBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const float FanAngle = 25,
        LerpSpeed = 8,
        LaunchDelay = 0.05f,
        Away = 0.7f,
        AwayFromFace = 1,
        FromSideToUp = -90;

    readonly Summoner _summoner = new(player, instance);

    /// <summary>The oldest first.</summary>
    readonly List<Shard> _gathered = [];
    float _spawnChance;
    double _nextSkill;

    /// <summary>Farther away when the hero looks towards the player, or the shards would cover his face.</summary>
    Vector2 Behind =>
        Hero.Direction switch
        {
            Direction.Down => new(0, AwayFromFace),
            Direction.Left => new(Away, 0),
            Direction.Right => new(-Away, 0),
            _ => new(0, -Away),
        };

    protected override void Begin()
    {
        OnNormalHit(Answer);
        Listen(
            () => Hero.AttackSystem.onActiveSkillComplete += LaunchBySkill,
            () => Hero.AttackSystem.onActiveSkillComplete -= LaunchBySkill
        );
        AtEnd(() =>
        {
            _summoner.CleanUp();
            GiveBack(_gathered);
            _gathered.Clear();
        });
    }

    protected override void RecalculateStats() => _spawnChance = ValueOf(BlessTag.Chance);

    /// <summary>The shards hang in a fan, and move round when the hero turns.</summary>
    public void Update(float deltaTime)
    {
        if (_gathered.Count == 0)
            return;
        Vector2 behind = Behind;
        // This uses the hero's own clock: the time of blessings stands still while he enters a room, but the shards
        // must come along.
        float part = Hero.Clock.Delta * LerpSpeed;
        for (int i = 0; i < _gathered.Count; i++)
        {
            SceneObject seen = _gathered[i].Seen.Now!; // Only this effect returns them to the pool.
            (float sin, float cos) = MathF.SinCos((i - (_gathered.Count - 1) / 2f) * FanAngle * MathF.PI / 180);
            Vector2 place =
                Hero.Object.Position + new Vector2(behind.X * cos - behind.Y * sin, behind.X * sin + behind.Y * cos);
            seen.Position = Vector2.Lerp(seen.Position, place, part);
        }
    }

    void Answer(IDamageable? target, DamageInfo hit)
    {
        if (target is not { Faction: Faction.Enemy })
            return;
        if (_gathered.Count < buff.mostShards)
        {
            if (!RollsUpTo(_spawnChance))
                return;
            _summoner.Bring((strength, _) => Gather(strength));
            FlashIcon();
        }
        // Heroes without a skill to charge could never launch them otherwise.
        if (_gathered.Count == buff.mostShards && !Hero.UsesActiveSkillChargeBar)
            TryLaunch();
    }

    void Gather(float strength)
    {
        // A duplicate comes later, when there may be enough.
        if (_gathered.Count == buff.mostShards)
            return;
        SceneObject shard = Put(BlessEffectType.Hoarfrost, Hero.Object.Position + Behind, FromSideToUp);
        shard.LocalScale *= SummonKarmaPerformance.GetVisualScaleMultiplier(strength);
        _gathered.Add(new(shard, strength));
    }

    void LaunchBySkill()
    {
        if (Hero.Clock.IsOver(_nextSkill) && TryLaunch())
            _nextSkill = Hero.Clock.Time + buff.secondsBetweenSkills;
    }

    bool TryLaunch()
    {
        if (_gathered.Count == 0 || FoesAround() is not { Count: > 0 } near)
            return false;
        Shard[] all = [.. _gathered];
        _gathered.Clear();
        if (Run(Co_Launch(new(all), near)) is null)
            GiveBack(all);
        FlashIcon();
        return true;
    }

    /// <summary>The shards fly one after the other, each at the enemy nearest to it.</summary>
    IEnumerator Co_Launch(Queue<Shard> shards, List<Ref<Enemy>> near)
    {
        try
        {
            while (shards.TryDequeue(out Shard shard))
            {
                SceneObject seen = shard.Seen.Now!; // As in Update.
                Vector2 from = seen.Position;
                Pool.Return(seen);
                if (NearestTo(from, near) is { } enemy)
                    _summoner.Send(
                        buff.attackData,
                        shard.Strength,
                        new(from, 0),
                        new(enemy.Object.Position, 0),
                        enemy.Object
                    );
                if (shards.Count > 0)
                    yield return Wait.Seconds(LaunchDelay);
            }
        }
        finally
        {
            GiveBack(shards);
        }
    }

    List<Ref<Enemy>> FoesAround()
    {
        using var all = new Crowd(Hero, buff.range, onlyFighting: true);
        List<Ref<Enemy>> found = [];
        for (int i = 0; i < all.Count; i++)
            if (all[i] is Enemy enemy && CombatTargets.IsFoe(enemy))
                found.Add(enemy);
        return found;
    }

    static Enemy? NearestTo(Vector2 place, List<Ref<Enemy>> all) =>
        all.Select(static one => one.Now)
            .OfType<Enemy>()
            .Where(static enemy => !enemy.IsDie)
            .MinBy(enemy => Vector2.DistanceSquared(enemy.Object.Position, place));

    static void GiveBack(IEnumerable<Shard> shards)
    {
        foreach (Shard shard in shards)
            Pool.Return(shard.Seen.Now);
    }

    readonly record struct Shard(Ref<SceneObject> Seen, float Strength);
}
