using Engine;
using static OutGame.Backend.RewardSettlement;

/// <summary>The popup in which the player changes his name.</summary>
public sealed class NameEditSubPopup : PopupUI
{
    const string DefaultGuidanceMessageKey = "UI_NameInput_Limit";

    public required TextField nicknameInput;
    public required Text hintText;

    /// <summary>Warns that only the first name is free.</summary>
    public required Text freeText;

    public required Text confirmText;
    public required Button confirmButton,
        cancelButton;

    /// <summary>Seen until the server has answered.</summary>
    public required Box loadingIndicator;

    /// <summary>The colour of the hint while something is wrong.</summary>
    public Color wrong = Color.White;

    /// <summary>Counts the openings: an answer may arrive when the popup was closed, or opened again.</summary>
    int _opening;
    bool _isSubmitting;

    public override Button? WayBackForKeys => cancelButton;

    protected override void Created()
    {
        base.Created();
        nicknameInput.mostLetters = DisplayNames.MostLetters;
        nicknameInput.Changed += _ => Refresh();
        confirmButton.Authored += () => Confirm().Watch("changing the name");
        cancelButton.Authored += Close;
    }

    protected override void OnOpen()
    {
        _opening++;
        nicknameInput.Written = "";
        SetSubmitting(false);
    }

    /// <summary>Opens the field, so that the player can write at once.</summary>
    protected override void Enabled()
    {
        base.Enabled();
        nicknameInput.Begin();
    }

    /// <summary>Called here for a free name, and by <see cref="NameEditConfirmPopup"/> for one that is paid.</summary>
    /// <returns>False when it was refused; the hint says why.</returns>
    internal async Task<bool> TrySubmitDisplayNameChangeAsync(string name)
    {
        int opening = _opening;
        NameHint? problem = await NameChange.Submit(name);
        // If the popup was closed meanwhile, nobody would read the hint.
        if (problem is not null && opening == _opening && IsOpen)
            Tell(problem);
        return problem is null;
    }

    async Task Confirm()
    {
        nicknameInput.End();
        string name = nicknameInput.Written.Trim();
        if (NameHint.WhenConfirmed(name) is { } mistake)
        {
            Tell(mistake);
            return;
        }
        int opening = _opening;
        SetSubmitting(true);
        try
        {
            await ChangeOrAsk(name, opening);
        }
        finally
        {
            if (opening == _opening)
                SetSubmitting(false, keepsHint: true);
        }
    }

    /// <summary>
    /// Changes the name if that is free. Otherwise the player is asked first whether he wants to pay.
    /// </summary>
    async Task ChangeOrAsk(string name, int opening)
    {
        // Only the server knows whether this name costs something.
        ProfileMineDto? mine = await UserProfileService.Instance.TryGetMineAsync();
        if (opening != _opening || !IsOpen)
            return;
        if (mine is null)
            Tell(NameHint.Failed);
        else if (mine.displayName == name)
            Tell(NameHint.Same);
        else if (!NameChange.RequiresDisplayNameChangeConfirm(mine))
        {
            bool isChanged = await TrySubmitDisplayNameChangeAsync(name);
            if (isChanged && opening == _opening)
                Close();
        }
        else if (await CanPay(opening))
            Popups.Get<NameEditConfirmPopup>().OpenForDisplayNameChange(this, name);
    }

    async Task<bool> CanPay(int opening)
    {
        SpendGate gate = await new Price(ItemIDType.StarGem, NameChange.Price).Settle(() =>
            opening == _opening && IsOpen
        );
        if (gate == SpendGate.Shortage)
            Tell(NameHint.TooPoor);
        else if (gate == SpendGate.RetryLater)
            Tell(NameHint.Failed);
        return gate == SpendGate.Proceed;
    }

    void SetSubmitting(bool isSubmitting, bool keepsHint = false)
    {
        _isSubmitting = isSubmitting;
        loadingIndicator.Object.IsOn = isSubmitting;
        cancelButton.isPressable = !isSubmitting;
        nicknameInput.IsOn = !isSubmitting;
        ShowPrice();
        if (keepsHint)
            confirmButton.isPressable = NameHint.WhileTyping(nicknameInput.Written.Trim()) is null;
        else
            Refresh();
    }

    void ShowPrice()
    {
        ProfileMineDto? mine = UserProfileService.Instance.Current;
        bool costs = mine is not null && NameChange.RequiresDisplayNameChangeConfirm(mine);
        freeText.Object.IsOn = mine is not null && !costs;
        freeText.Show("profile_name_free", NameChange.Price);
        confirmText.Show(costs ? "shop.gem_price" : "profile_name_confirm", NameChange.Price);
    }

    /// <summary>The button also works with an empty field: a press then says what is missing.</summary>
    void Refresh()
    {
        NameHint? mistake = _isSubmitting ? null : NameHint.WhileTyping(nicknameInput.Written.Trim());
        confirmButton.isPressable = !_isSubmitting && mistake is null;
        Write(mistake?.Key);
    }

    void Tell(NameHint hint)
    {
        if (hint.NoticeSeconds > 0)
            SystemMessages.Refuse(hint.Key, hint.NoticeSeconds);
        else
            Write(hint.Key);
    }

    /// <param name="mistake">The key of a hint. Null shows how long a name may be.</param>
    void Write(string? mistake)
    {
        hintText.Show(mistake ?? DefaultGuidanceMessageKey);
        hintText.color = mistake is null ? null : wrong;
    }
}
