namespace Server;

/// <summary>The box that costs nothing, a few times a day and with a rest in between. Nobody can open it yet.</summary>
static class FreeBox
{
    [Function("gachaGetFreeStatus")]
    static GachaFreeStatusResponse Get(Account account) => new()
    {
        nextFreeAvailableAtMs = account.NowMs, isAvailable = true, opensRemainingToday = account.Economy.freeBoxesADay, cooldownSeconds = (int)(account.Economy.freeBoxRestHours * 3600),
    };
}
