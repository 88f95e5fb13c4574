/*
 * Lets a tester pick a product and open its offer, with or without preparing the account on the
 * server first. Write draws the page and starts Open, which runs across several awaits while
 * _isBusy locks the controls. After an await, the code asks the function made by RememberVisit
 * whether page, account and screen are still as they were, and stops quietly if not. Progress and
 * refusals reach the tester through _said, a text key that the next pass shows.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>
/// Opens any limited offer and any Astra pass. If the tester agrees, the server first prepares the account for it.
/// </summary>
public sealed class CommercePage : CheatPage
{
    const string Where = "cheat.qa.where";

    string _chosen = CommerceQaService.ProductIds[0],
        _said = Where;
    bool _isBusy,
        _isAgreed;

    /// <summary>
    /// Counts how often the page was left, also with its scene, so that a late answer doesn't open anything.
    /// </summary>
    int _visit;

    public override CheatCategory Category => CheatCategory.Commerce;

    /// <summary>
    /// Raising the count makes the checks handed out earlier return false, so a request still under
    /// way can no longer change _said or open anything.
    /// </summary>
    public override void Leave()
    {
        _visit++;
        _said = Where;
    }

    public override void Write(CheatPanel panel)
    {
        bool isAllowed = ReleaseChannelGate.AllowChannel(CommerceQaService.Channel);
        panel.Title("cheat.qa.title");
        panel.Note(isAllowed ? _said : "cheat.qa.only_dev");
        // Besides a running request and a forbidden channel, any state other than Camp locks the
        // controls, the same state that RememberVisit demands later.
        panel.IsLocked = _isBusy || !isAllowed || GameManager.Instance.CurrentState != GameManager.GameState.Camp;
        panel.Across(2);
        // The danger button is drawn only after the tester has agreed and if this product can be
        // prepared; otherwise the && ends early and prepares is false.
        bool opens = panel.Button("cheat.qa.open"),
            prepares = _isAgreed && CommerceQaService.CanPrepare(_chosen) && panel.Danger("cheat.qa.prepare");
        panel.Across(1);
        _isAgreed = panel.Toggle("cheat.qa.agree", _isAgreed);
        panel.Note(CommerceQaService.GetHelp(_chosen));
        panel.Across(2);
        foreach (string product in CommerceQaService.ProductIds)
            if (panel.Choice($"cheat.qa.{product}", product == _chosen))
                _chosen = product;
        if (opens || prepares)
            Open(panel, _chosen, prepares).Watch("opening what is sold");
    }

    async Task Open(CheatPanel panel, string product, bool prepares)
    {
        // Account and generation are taken before the first await, so that later checks compare
        // with the account that asked.
        string uid = AuthRuntimeContext.Uid;
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        Func<bool> isCurrent = RememberVisit(uid, account);
        // The visit can't have changed yet, so a no here comes from the game state, the account, a
        // transition or an open popup.
        if (!isCurrent())
        {
            _said = "cheat.qa.other_popup";
            return;
        }
        _isBusy = true;
        _said = prepares ? "cheat.qa.preparing" : "cheat.qa.looking";
        try
        {
            if (prepares && !await Prepare(product, isCurrent))
                return;
            // Null means no problem. Time has passed during the call, hence the new check before
            // anything is shown or opened.
            string? problem = await CommerceQaService.RefreshAsync(uid, account);
            if (!isCurrent())
                return;
            // A problem from the refresh wins; the block reason is asked for only without one. If
            // both are null, the product may open.
            if ((problem ?? CommerceQaService.GetOpenBlockReason(product)) is { } reason)
            {
                _said = reason;
                return;
            }
            panel.Close();
            CommerceQaService.Open(product);
        }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException)
        {
            Log.Warning($"[cheats] {product} was not prepared: {problem.Message}");
            if (isCurrent())
                _said = problem is BackendApiException ? "cheat.qa.refused" : "cheat.qa.unanswered";
        }
        finally
        {
            // Runs for every way out of the try, also for exceptions that aren't caught here. The
            // early return above comes before _isBusy is set, so it needs no reset.
            _isBusy = false;
        }
    }

    /// <returns>False if the server has refused, or the developer has gone elsewhere.</returns>
    async Task<bool> Prepare(string product, Func<bool> isCurrent)
    {
        DevPrepareCommerceQaResponse told = await CommerceQaService.PrepareAsync(product);
        if (!isCurrent())
            return false;
        if (!told.ok)
        {
            _said = "cheat.qa.refused";
            return false;
        }
        if (told.kind == "pass")
            RaiseAstra(told);
        return true;
    }

    /// <summary>Returns a question that is answered with no once the developer has gone elsewhere.</summary>
    Func<bool> RememberVisit(string uid, int account)
    {
        // A copy, while the returned function reads the field again: with 3 noted here, one Leave
        // makes the field 4 and the answer no.
        int visit = _visit;
        return () =>
            visit == _visit
            && GameManager.Instance.CurrentState == GameManager.GameState.Camp
            && CommerceQaService.IsContextCurrent(uid, account)
            && !UIManager.Instance.IsTransitioning
            && UIManager.Instance.CurrentOpenPopup is null;
    }

    static void RaiseAstra(DevPrepareCommerceQaResponse told)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // The higher level stays, so the answer can't lower what is held locally: 5 here and 3
        // from the server leaves 5.
        save.Server.astraAttackLevel = Math.Max(save.Server.astraAttackLevel, told.astraAttackLevel);
        save.Server.astraHpLevel = Math.Max(save.Server.astraHpLevel, told.astraHpLevel);
        save.SaveAccountSoon();
    }
}
