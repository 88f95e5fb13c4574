/*
 * Binds one key to each attack and, while a key is held, lets the living hero repeat that attack.
 * Update checks the keys in order and shares a single rest time between them.
 */
using Engine;

/// <summary>Attacks that fly or linger, one on each number key, to see how they look and feel.</summary>
public sealed class PlaygroundShots : Component
{
    const float AimDistance = 5;

    public required AttackData[] attacks;

    InputAction[] _keys = [];
    double _next;

    /// <summary>
    /// Key and attack share an index, which Update relies on.
    /// </summary>
    protected override void Created() =>
        _keys = [.. attacks.Select((attack, i) => Game.Of<Input>().Add(this, attack.Name, Key.Digit1 + i))];

    protected override void Update()
    {
        const float RestSeconds = 0.25f;
        for (int i = 0; i < _keys.Length; i++)
        {
            if (
                !_keys[i].IsHeld
                || !Clock.IsOver(_next)
                || Clock.Scale == 0
                || GameManager.Instance.ActivePlayer is not { IsDie: false } hero
            )
                continue;
            // This also blocks the later keys in the same loop, so of several held keys the first
            // one wins.
            _next = Clock.Time + RestSeconds;
            hero.AttackSystem.GenerateAttack(
                attacks[i],
                hero,
                targetingResult: new([hero.Vector3Pos + DirUtil.DirectionToVector3(hero.Direction) * AimDistance])
            );
        }
    }
}
