/// <summary>
/// The popup with the quests of the day and the chest at the end of the way, which its
/// <see cref="DailyQuestUIController"/> fills.
/// </summary>
public sealed class DailyQuestPopupUI : PopupUI
{
    DailyQuestUIController Controller => Object.Need<DailyQuestUIController>();

    protected override void OnOpen() => Controller.Open();
}
