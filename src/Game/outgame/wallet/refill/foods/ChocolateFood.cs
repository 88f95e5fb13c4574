/*
 * Puts two stocks of chocolate on one card, which shows the number and picture of the expiring
 * ones while there are any, and otherwise those of the ordinary item.
 */
using OutGame.Backend;

/// <summary>The player's chocolates. Those that expire are eaten first.</summary>
public sealed class ChocolateFood : RefillCard
{
    static int Expiring => TimedChocolateService.Count;

    public override int Gives => UserCurrencyManager.Rules.stamina.ofChocolate;
    /// <summary>
    /// The stocks aren't added up: with 2 expiring and 5 ordinary chocolates this is 2, then 5 once
    /// the expiring ones are gone.
    /// </summary>
    public override int Left => Expiring > 0 ? Expiring : ItemManager.Instance.GetItemCount(ItemIDType.Chocolate);

    /// <summary>Eating another one settles the first.</summary>
    protected override bool WaitsForChocolate => false;

    public override async Task<bool> Eat()
    {
        // Null if no batch is active; the request then names none.
        string? first = TimedChocolateService.ActiveBatches.FirstOrDefault()?.batchId;
        if (await TimedChocolateService.UseAsync(1, first, discard: false))
            return true;
        // Comes before the refresh, so that the message doesn't wait for it.
        Refuse();
        await TimedChocolateService.RefreshAsync();
        return false;
    }

    protected override void ShowLeft()
    {
        base.ShowLeft();
        ItemIDType shown = Expiring > 0 ? ItemIDType.TimedChocolate : ItemIDType.Chocolate;
        // The content has both.
        food.picture = DataManager.Instance.ItemDB.GetItemByID((int)shown)!.itemIcon;
    }
}
