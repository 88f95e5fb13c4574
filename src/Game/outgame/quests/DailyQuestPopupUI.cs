/// <summary>
/// The quests of the day, and the chest at the end of the way. What lies in it is looked after by its
/// <see cref="DailyQuestUIController"/>.
/// </summary>
public sealed class DailyQuestPopupUI : PopupUI
{
    DailyQuestUIController Controller => Object.Get<DailyQuestUIController>()!; // So its file says.

    protected override void OnOpen() => Controller.Open();
}
