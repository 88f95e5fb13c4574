using Engine;

/// <summary>
/// Who killed the hero, with name and picture. Both are copied, since the pool may soon give that body to another
/// enemy.
/// </summary>
/// <param name="Name">Null for somebody without one.</param>
public sealed record Feller(TextRecord? Name, Picture? Picture)
{
    const string Trap = "result.trap";

    /// <summary>Null when the last blow came from nobody.</summary>
    public static Feller? Of(in DamageInfo blow)
    {
        SceneObject? striker = blow.Attacker is { IsAlive: true } living ? living : null;
        if (striker?.GetInParents<Enemy>() is { } foe)
            return new(foe.KnownAs?.displayName, foe.Renderer.picture);
        return blow.IsFromTrap
            ? new(Game.Of<Content>().Find<TextRecord>(Trap), striker?.GetInChildren<Sprite>()?.picture)
            : null;
    }
}
