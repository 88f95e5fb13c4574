using Engine;

namespace OutGame.Boot;

/// <summary>Starts what can only begin after the sign-in. The player doesn't wait for it.</summary>
public sealed class GameInitializationManager : Singleton<GameInitializationManager>
{
    bool _hasPostAuthWarmupStarted;

    public bool IsPostAuthInitializationComplete { get; private set; }

    /// <summary>False when something could not begin; the next call tries again.</summary>
    public Task<bool> RunPostAuthInitializationAsync()
    {
        if (!IsPostAuthInitializationComplete)
            IsPostAuthInitializationComplete = TryBegin();
        return Task.FromResult(IsPostAuthInitializationComplete);
    }

    /// <summary>Asks the server for what the camp will want, once and beside the game.</summary>
    /// <param name="reason">For the log.</param>
    public void KickPostAuthWarmup(string reason)
    {
        if (_hasPostAuthWarmupStarted)
            return;
        _hasPostAuthWarmupStarted = true;
        WarmUp(reason).Watch("asking for what the camp will want");
    }

    async Task WarmUp(string reason)
    {
        if (!await RunPostAuthInitializationAsync())
        {
            Log.Warning($"[GameInit] the camp has to ask by itself ({reason})");
            return;
        }
        // Some answers pay something into the purse, so its content must be known first.
        await UserCurrencyManager.Instance.InitialSyncTask!; // Begun by TryBegin.
        CampPreload.Begin();
        ShopManager.Ads?.Begin();
        await TitleEntry.LookAhead();
    }

    static bool TryBegin()
    {
        try
        {
            EquipmentManager.Instance.Initialize();
            StoneManager.Instance.Initialize();
            ShopManager.Instance.Initialize().Watch("reading the shop");
            AstraManager.Instance.Initialize();
            UserCurrencyManager.Instance.InitializeCurrency().Watch("reading the purse");
            return true;
        }
        catch (Exception problem)
        {
            Log.Error("[GameInit] something could not begin", problem);
            return false;
        }
    }
}
