using Engine;
using OutGame.Ads;
using OutGame.Backend;

/// <summary>A bowl from the pot, once a day: for nothing, or for an advertisement.</summary>
public sealed class PotFood : RefillFood
{
    public required Button watch,
        free;

    /// <summary>The texts on these two.</summary>
    public required Text forAd,
        forNothing;
    public required Picture stew;

    public override int Gives => SatietyRefills.ForAd.gives;
    public override int Left => Refills.AdsLeft;
    public override IReadOnlyList<Button> Buttons => [watch, free];

    /// <summary>What is seen over the pot is only steam.</summary>
    public override Picture Bite => stew;

    public override async Task<bool> Eat() =>
        await AdsManager.Earn(AdPlacement.SatietyCharge)
        && (Refills.TryFillForAd(Gives) || Refuse("satiety_charge_daily_limit_or_error"));

    protected override void ShowLeft()
    {
        forAd.Show("refill.watch", Gives);
        forNothing.Show("refill.eat_free", Gives);
        food.Object.IsOn = Left > 0;
        if (Left > 0)
            left.Show("refill.left_today", Left);
        else if (!SatietyRefills.AreOfToday)
            left.Show("UI_StatusSyncing_Info");
        else
            left.Show("refill.again", TimeLeft.Until(DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, 0)));
    }
}
