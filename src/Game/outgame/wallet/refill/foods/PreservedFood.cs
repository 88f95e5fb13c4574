/// <summary>Food from the player's bag that never spoils.</summary>
public sealed class PreservedFood : RefillCard
{
    public override int Gives => SatietyRefills.ForPreservedFood.gives;
    public override int Left => ItemManager.Instance.GetItemCount(ItemIDType.PreservedFood);

    public override Task<bool> Eat() =>
        Task.FromResult(SatietyRefills.TryEatPreservedFood(1, "satiety_charge_popup_use") || Refuse());
}
