using Engine;

/// <summary>On a number or a bar of the HUD: what it is called, or does. <see cref="NumberNames"/> shows it.</summary>
public sealed class NumberName : Component
{
    public TextRecord? stat;

    /// <summary>Where the number comes from, if it isn't the stat itself. Such numbers lie at the left edge.</summary>
    public TextRecord? source;

    /// <summary>
    /// On the attack: says what a hit deals where that is another number, since heroes and their gear change it.
    /// </summary>
    public TextRecord? perHit;

    /// <summary>
    /// The item that the number counts, with a name and a use of its own. Such numbers lie at the upper edge.
    /// </summary>
    public Item? item;

    public Area Area => Object.Need<Box>().AreaOnCanvas;

    /// <summary>Some modes hide a part of the numbers.</summary>
    public bool IsSeen => IsActive && Object.GetInParents<Group>() is not { alpha: 0 };

    /// <summary>Whether the player points past it, at what shines through.</summary>
    public bool IsSeenThrough => Object.GetInParents<PartOverRoom>() is { group.letsThrough: true };

    /// <summary>In the player's language, with where the number comes from.</summary>
    public string ShownName
    {
        get
        {
            Texts texts = Game.Of<Texts>();
            string name = (item?.localizedName ?? stat) is { } named ? texts.Of(named) : "";
            string? more = source is null ? PerHit(texts) : texts.Of(source);
            return more is null ? name : $"{name} · {more}";
        }
    }

    string? PerHit(Texts texts) =>
        perHit is not null
        && GameManager.Instance.ActivePlayer is { normalAttack: { } blow } hero
        && hero.AttackSystem.UsualDamageOf(blow) is var damage
        && damage != (int)MathF.Round(hero.AttackDamage)
            ? texts.Format(perHit.Name, damage)
            : null;
}
