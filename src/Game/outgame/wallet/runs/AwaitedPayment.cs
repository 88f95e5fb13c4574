using OutGame.Backend;

/// <summary>
/// Pays for a run that only begins once the server has agreed. Others who build on this game may want that; the game
/// itself doesn't wait, and uses <see cref="RunPayments.TryPay"/>.
/// </summary>
sealed class AwaitedPayment(UserCurrencyManager purse)
{
    /// <summary>Whether the next payment is for a special mode, and not for a run.</summary>
    public bool IsNextForSpecialMode { get; set; }

    /// <summary>False if that isn't possible; <see cref="SatietyPurse.LastError"/> then says why.</summary>
    /// <param name="amount">If it is negative, the payment is refused without an error.</param>
    public async Task<bool> Spend(int amount, int hero, bool showLoading)
    {
        if (amount < 0)
            return false;
        bool isSpecialMode = IsNextForSpecialMode;
        IsNextForSpecialMode = false;
        if (SaveLoadDataManager.Instance.Server.satiety < amount)
        {
            purse.Stamina.LastError = SatietyPurse.TooLittle;
            return false;
        }
        if (purse.Runs.Prepare(hero, isSpecialMode, "server_wait") is not { } run)
            return false;
        var request = new WalletSpendSatietyRequest
        {
            amount = amount,
            selectedCharacterType = hero,
            suppressRunIdAssignment = isSpecialMode,
            normalStageIndex = run.StageIndex,
            clientRunId = run.Id,
            clientRunSeed = run.Seed,
            clientKarmaRngSeed = run.KarmaSeed,
        };
        ServerAnswer<WalletSatietyResponse> answer = await BackendClient.Pay(
            request,
            BackendClients.Wallet.SpendSatietyAsync,
            showLoading,
            $"satiety:{amount}:{run.Id}"
        );
        return isSpecialMode
            ? purse.Stamina.TakeChange(answer.Said, answer.Asked)
            : purse.Runs.Take(answer.Said, answer.Asked);
    }
}
