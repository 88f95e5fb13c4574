/// <summary>The list of passes in the save.</summary>
static class PassRecords
{
    public static void Keep(SaveLoadDataManager save, List<BattlePassListEntrySave>? passes, bool isSaved)
    {
        save.Server.battlePassList = [.. passes ?? []];
        if (isSaved)
            save.SaveAccountSoon();
    }
}
