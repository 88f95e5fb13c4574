/// <summary>A hero whose blessings are tried on foes that bear them, and all that they send out and hit.</summary>
public abstract class BlessingFight : IDisposable
{
    /// <param name="isLucky">Whatever may happen does, critical hits too.</param>
    protected BlessingFight(bool isLucky = false)
    {
        if (isLucky)
            Driver.Game.Add<IChance>(new FixedChance(0));
        Attacks.OnModuleSpawned += (_, carrier) => Sent.Add(carrier);
        Attacks.onAttackHit += (_, hit) => Hits.Add(hit);
    }

    protected BoardGame Board { get; } = new();
    protected List<ModuleExecutor> Sent { get; } = [];
    protected List<DamageInfo> Hits { get; } = [];

    /// <summary>It only touches.</summary>
    protected AttackData Blow { get; } = new() { damageRate = 0, isNormalAttack = true };

    protected GameDriver Driver => Board.Driver;
    protected Player Hero => Board.Hero;
    protected AttackSystem Attacks => Hero.AttackSystem;

    public void Dispose() => Board.Dispose();

    /// <summary>As it is in the game.</summary>
    protected BlessInstance Own(string name, int grade = 0) => Board.Own(name, grade);

    protected List<T> All<T>()
        where T : class
    {
        List<T> found = [];
        Driver.Game.Tree.Root.GetAllInChildren(found);
        return found;
    }

    protected AttackData Attack(string name) => Driver.Content.Get<AttackData>(name);

    protected int Count(AttackData attack) => Hits.Count(hit => hit.AttackData == attack);
}
