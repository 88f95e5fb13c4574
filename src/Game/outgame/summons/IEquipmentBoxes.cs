/// <summary>Opens what holds equipment that nobody knows yet. As long as there is none, such things lie closed in the bag.</summary>
public interface IEquipmentBoxes
{
    /// <summary>Null or empty when nothing came of it.</summary>
    Task<List<RewardPopup.RewardItemData>?> OpenEquipmentTicketAsync(ItemIDType ticket, int count);

    /// <inheritdoc cref="OpenEquipmentTicketAsync"/>
    Task<List<EquipmentItem?>?> OpenUnknownEquipmentAsync(ItemIDType box, int count);
}
