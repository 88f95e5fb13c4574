/*
 * Throws one weapon out of a list, at a foe within reach or else straight ahead. The keys pass a
 * number to the first Throw, which wraps it, remembers it, removes what earlier throws left behind
 * and calls the second Throw to create the attack. While that runs, an event collects the
 * long-lived modules for the next clean-up.
 */
using System.Numerics;
using Engine;

/// <summary>
/// Everything that hunts, jumps or returns, thrown at the nearest foe: E goes on to the next weapon, Q back, F throws
/// the same again.
/// </summary>
public sealed class PlaygroundWeapons : Tryout
{
    const float AimDistance = 4,
        LongSeconds = 10;
    const int Reach = 8;

    public required AttackData[] weapons;

    readonly List<Ref<ModuleExecutor>> _lasting = [];
    int? _chosen;

    protected override void Created()
    {
        // Before the first throw _chosen is null, and so is the sum, so E starts at the first
        // weapon and Q, with -1, at the last.
        On("next weapon", Key.E, () => Throw(_chosen + 1 ?? 0));
        On("previous weapon", Key.Q, () => Throw(_chosen - 1 ?? -1));
        On("same weapon", Key.F, () => Throw(_chosen ?? 0));
    }

    void Throw(int number)
    {
        if (
            Clock.Scale == 0
            || GameManager.Instance.ActivePlayer is not { IsDie: false, AttackSystem: var attacks } hero
        )
            return;
        // Adding the length keeps the remainder from being negative: with 5 weapons, -1 becomes 4
        // and 5 becomes 0.
        int chosen = (number + weapons.Length) % weapons.Length;
        _chosen = chosen;
        AttackData weapon = weapons[chosen];
        InGameMessageManager.Instance.ShowMessage(weapon.Name, hero.Object);
        // Some never end by themselves.
        foreach (Ref<ModuleExecutor> lasting in _lasting)
            lasting.Now?.DespawnWithoutEndEffects();
        _lasting.Clear();
        // Listens only during this throw, so modules of other attacks aren't collected; the
        // finally block ends it even if the throw fails.
        attacks.OnModuleSpawned += Remember;
        try
        {
            Throw(weapon, hero, attacks);
        }
        finally
        {
            attacks.OnModuleSpawned -= Remember;
        }

        void Remember(AttackInstance _, ModuleExecutor thrown)
        {
            // Modules of 10 seconds or less are left to end by themselves.
            if (thrown.duration > LongSeconds)
                _lasting.Add(thrown);
        }
    }

    static void Throw(AttackData weapon, Player hero, AttackSystem attacks)
    {
        const int Swarm = 3;
        using var foes = new Crowd(hero, Reach, onlyFighting: true);
        // Without a foe the target stays null and the aim lies 4 units ahead of the hero.
        SceneObject? target = foes.Count > 0 ? foes[0].Object : null;
        Vector3 own = hero.Vector3Pos,
            aim = target is null
                ? own + DirUtil.DirectionToVector3(hero.Direction) * AimDistance
                : new(target.Position, 0);
        // A returning weapon gets the hero's place as its start and only a point to fly to; the
        // others get the target itself. The beehive is thrown three times.
        if (weapon.behaviorModule is ReverseBoomerangBehaviorModule)
            attacks.CreateModuleExecutor(weapon, hero, hero.Object, own, aim);
        else
            for (int i = weapon.behaviorModule is BeehiveBehaviorModule ? Swarm : 1; i > 0; i--)
                attacks.CreateModuleExecutor(weapon, hero, target, aim);
    }
}
