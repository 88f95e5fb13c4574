using System.Numerics;
using Engine;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>The terms of the castle. A player who has accepted the current ones never sees them again.</summary>
public sealed class TitleTermsPopupController : Component, ITitleTermsGateHandler
{
    const float SaidSeconds = 4;

    public required Button startButton,
        agreeAllAndStartButton,
        back;
    public required ConsentRow serviceTerms,
        privacyPolicy;

    /// <summary>Asks the player to agree, and shows messages.</summary>
    public required Text what;

    public required TermsPage page;

    /// <summary>These two are optional. They are hidden where the game can't send notifications.</summary>
    public required ConsentRow eventPush,
        nightEventPush;

    /// <summary>The version of the terms when the server can't be asked.</summary>
    public string requiredTermsVersion = TermsInForce.Usual;

    /// <summary>Pages of the server that the game plays on, unless it names others.</summary>
    public string serviceTermsUrl = ServerPages.Terms,
        privacyPolicyUrl = ServerPages.Privacy;

    readonly TermsInForce _inForce = new();

    /// <summary>Null while nobody has asked, also when a developer opens the page by itself.</summary>
    TaskCompletionSource<TermsGateDecision>? _decision;
    TermsGateRequest _request;
    InputAction _back = null!; // Made when it is created.
    Routine? _said;

    /// <summary>Shows the way back to the question that was asked before.</summary>
    public bool MayGoBack
    {
        set => back.Object.IsOn = value;
    }

    string Version =>
        requiredTermsVersion.Trim() is { Length: > 0 } own ? own
        : _request.AppVersion.Trim() is { Length: > 0 } game ? game
        : TermsInForce.Usual;

    public async Task<TermsGateDecision> RequestDecisionAsync(TermsGateRequest request)
    {
        bool isSettled = _decision is null && !request.DeferServerSubmit && await TrySettle();
        if (isSettled)
            return TermsGateDecision.Accepted;
        if (!IsAlive)
            return TermsGateDecision.Deferred;
        // Another call may have opened the page meanwhile. Both get the same answer.
        if (_decision is null)
        {
            _request = request;
            _decision = new();
            eventPush.Object.IsOn = nightEventPush.Object.IsOn = Game.Of<IDesktop>().CanTell;
            Object.IsOn = true;
            Tick(false);
            // A save may be there already, but if the game is closed now, the next start must ask for the terms.
            StartScene.AskFirst();
            KeyCursor.Instance.Offer(agreeAllAndStartButton);
        }
        return await _decision.Task;
    }

    protected override void Created()
    {
        _back = Game.Of<Input>().Add(this, "back", Key.Escape, Key.ControllerEast, Key.ControllerBack);
        back.Clicked += () => Decline().Watch("going back from the terms");
        startButton.Clicked += () => Submit(isAll: false).Watch("agreeing to the terms");
        agreeAllAndStartButton.Clicked += () => Submit(isAll: true).Watch("agreeing to the terms");
        serviceTerms.Changed += Refresh;
        privacyPolicy.Changed += Refresh;
        // Only the two wishes have no page to read.
        serviceTerms.linkButton!.Clicked += () => Show(_inForce.Config?.serviceTermsUrl, serviceTermsUrl);
        privacyPolicy.linkButton!.Clicked += () => Show(_inForce.Config?.privacyPolicyUrl, privacyPolicyUrl);
    }

    protected override void Enabled() => Game.Of<Input>().PointerDown += Remind;

    protected override void Disabled()
    {
        Game.Of<Input>().PointerDown -= Remind;
        what.Show("terms.what");
    }

    protected override void Update()
    {
        if (!_back.WasPressed)
            return;
        if (page.IsActive)
            page.closeButton.Press();
        else if (back.IsInReach)
            back.Press();
    }

    protected override void Destroyed()
    {
        if (_decision is { } decision)
            Defer(decision).Watch("terms that nobody has answered");
    }

    /// <summary>Answers a moment later, since the caller may be about to be destroyed, too.</summary>
    static async Task Defer(TaskCompletionSource<TermsGateDecision> decision)
    {
        await Task.Yield();
        decision.TrySetResult(TermsGateDecision.Deferred);
    }

    async Task Decline()
    {
        if (_decision is not { } decision)
            return;
        _decision = null;
        Object.IsOn = false;
        // The caller must not go on while the press is still being handled.
        await Task.Yield();
        decision.TrySetResult(TermsGateDecision.Declined);
    }

    /// <summary>
    /// Tells the server what was agreed to before it knew the player. True when he needn't see the terms.
    /// </summary>
    async Task<bool> TrySettle()
    {
        await DeferredTermsConsent.TrySubmitIfReadyAsync();
        await _inForce.Read();
        return await _inForce.AreAccepted();
    }

    void Refresh() => startButton.isPressable = serviceTerms.IsChecked && privacyPolicy.IsChecked;

    void Tick(bool isOn)
    {
        foreach (ConsentRow row in (ConsentRow[])[serviceTerms, privacyPolicy, eventPush, nightEventPush])
            row.IsChecked = isOn && row.Object.IsOn;
    }

    async Task Submit(bool isAll)
    {
        if (_decision is not { } decision)
            return;
        if (isAll)
            Tick(true);
        Object.IsOn = false;
        bool isKept = false;
        try
        {
            if (!_request.DeferServerSubmit)
                TitleTermsGateRegistry.NotifyTermsSubmitInProgress(true);
            isKept = await Keep();
        }
        finally
        {
            if (isKept)
                _decision = null;
            else if (IsAlive)
                ShowFailure();
        }
        // The caller must not go on while the press is still being handled.
        await Task.Yield();
        if (isKept)
            decision.TrySetResult(TermsGateDecision.Accepted);
    }

    /// <summary>Shows the page again, with the ticks as the player has set them.</summary>
    void ShowFailure()
    {
        TitleTermsGateRegistry.NotifyTermsSubmitInProgress(false);
        Object.IsOn = true;
        // The title tells it, too, but this page covers it.
        Say("UI_Terms_SubmitFailed_Info");
    }

    /// <summary>Stores what the player has agreed to. False when the server didn't accept it.</summary>
    async Task<bool> Keep()
    {
        bool wantsNight = nightEventPush.IsChecked,
            wantsAny = eventPush.IsChecked || wantsNight;
        if (eventPush.Object.IsOn)
        {
            PushNotificationConsent.PersistFromTerms(wantsAny, wantsNight);
            FCMManager.Instance.RequestPushDeliverySync();
        }
        if (_request.DeferServerSubmit)
        {
            DeferredTermsConsent.MarkPending(wantsAny, Version);
            return true;
        }
        await _inForce.Read();
        (string terms, string privacy, string marketing) = _inForce.Versions(Version);
        var accepted = new AuthAcceptTermsRequest
        {
            acceptedTermsVersion = terms,
            acceptedPrivacyVersion = privacy,
            marketingAccepted = wantsAny,
            marketingAcceptedVersion = marketing,
        };
        ServerAnswer<AuthAcceptTermsResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.AcceptTermsAsync(accepted, CancellationToken.None)
        );
        if (answer.Granted is null)
        {
            // The server may have newer terms by now.
            _inForce.Forget();
            return false;
        }
        AcceptedTermsProof.Save(terms, privacy);
        return true;
    }

    void Show(string? told, string usual) => page.Open(string.IsNullOrWhiteSpace(told) ? usual : told, Say);

    void Say(string message)
    {
        if (!IsActive)
            return;
        _said?.Stop();
        what.Show(message);
        _said = After(SaidSeconds, () => what.Show("terms.what"));
    }

    /// <summary>A press on the locked button shows what it waits for.</summary>
    void Remind(int pointer, Vector2 place)
    {
        if (
            startButton.isPressable
            || !agreeAllAndStartButton.IsInReach
            || !startButton.Object.Need<Box>().Contains(place)
        )
            return;
        Say("UI_Terms_AgreementRequired_Info");
        foreach (ConsentRow row in (ReadOnlySpan<ConsentRow>)[serviceTerms, privacyPolicy])
            if (!row.IsChecked)
                row.Nod();
    }
}
