/// <summary>What a hero has earned by breakthroughs.</summary>
public partial class Player
{
    /// <summary>From 0 to 5. Asked anew each time, since it can rise in the camp.</summary>
    protected int BreakthroughLevel => SaveLoadDataManager.Instance?.GetCharacterProgress(playerType).breakthroughLevel ?? 0;
}
