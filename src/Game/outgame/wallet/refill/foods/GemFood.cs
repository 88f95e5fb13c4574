using OutGame.Backend;

/// <summary>A meal for star gems, a few times a day.</summary>
public sealed class GemFood : RefillCard
{
    static int Cost => SatietyRefills.ForGems.price;

    public override int Gives => SatietyRefills.ForGems.gives;
    public override int Left => Refills.GemsLeft;
    protected override string LeftText => "refill.left_today";

    public override async Task<bool> Eat()
    {
        if (Left < 1)
            return Refuse("satiety_charge_gem_limit_reached");
        // His last gems may have paid for a refill that he hasn't got yet. Only if they haven't, he needs more.
        if (await Refills.Settle() is var isFilled and not false)
            return isFilled == true || Refuse();
        return await new Price(ItemIDType.StarGem, Cost).CanBePaid(() => IsAlive)
            && (await Refills.Buy(Cost, Gives, showLoading: false) || Refuse());
    }

    protected override void ShowLeft()
    {
        base.ShowLeft();
        label.Show("refill.gems", AnimatedCurrencyDisplay.FormatNumber(Cost));
    }
}
