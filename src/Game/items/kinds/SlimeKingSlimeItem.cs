/// <summary>A piece of the slime king. It heals a part of the blow that tore it off.</summary>
public sealed class SlimeKingSlimeItem : Item
{
    int _healing;

    /// <summary>Makes the item for one piece, which heals that much.</summary>
    public SlimeKingSlimeItem Bind(int healAmount)
    {
        var piece = (SlimeKingSlimeItem)MemberwiseClone();
        piece._healing = healAmount;
        return piece;
    }

    protected override void Take(Pickup found)
    {
        if (_healing > 0)
            ConsumableItem.Heal(found.By, _healing);
        base.Take(found with { Times = 1 });
    }
}
