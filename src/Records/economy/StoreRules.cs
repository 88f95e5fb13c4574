/// <summary>The trial store, in which nobody pays real money.</summary>
public sealed class StoreRules
{
    /// <summary>A product without a price is never offered.</summary>
    public int price = 1;

    /// <summary>A code of ISO 4217. This one stands for tests.</summary>
    public string currency = "XTS";

    /// <summary>After how long a delayed payment arrives.</summary>
    public int laterSeconds = 30;

    /// <summary>
    /// How many offers open by themselves in the camp, in an account's first 24 hours and on each later day.
    /// </summary>
    public int offersAtFirst = 2,
        offersADay = 1;
}
