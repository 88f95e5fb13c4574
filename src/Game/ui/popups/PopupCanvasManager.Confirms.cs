using Audio.SFX;
using Engine;

/// <summary>Questions that many screens ask.</summary>
public partial class PopupCanvasManager
{
    const string Table = "OxStringTable";

    public ConfirmPopupUI? restoreWarningPopup, continuePopup, sweepConfirmPopup, giveupPopup, accountDeletionConfirmPopup, membershipConfirmPopup, resurrectPopup;
    public PopupUI? rankingPopup, membershipPopup;

    public ConfirmPopupUI? GetGiveUpPopup() => giveupPopup;
    public ConfirmPopupUI? GetAccountDeletionConfirmPopup() => accountDeletionConfirmPopup;
    public PopupUI? GetRankingPopup() => rankingPopup;
    public PopupUI? GetMembershipPopup() => membershipPopup;

    public bool CanOfferRevival => resurrectPopup is { IsAlive: true } && GameManager.Instance?.ActivePlayer is not null;

    public bool IsRevivalOffered => resurrectPopup is { IsAlive: true, Object.IsActive: true };

    /// <summary>The hero's one way back into the run. Whoever declines it is defeated.</summary>
    public void OpenResurrectPopup()
    {
        const float PartOfHealth = 0.2f, SafeSeconds = 2;
        if (resurrectPopup is not { } popup || GameManager.Instance?.ActivePlayer is not { } hero) return;
        popup.Open(Table, "popup.revive", Table, "popup.revive_ask", () =>
        {
            hero.Resurrect(Math.Max(1, (int)MathF.Ceiling(hero.MaxHp * PartOfHealth)), SafeSeconds);
            hero.PlayResurrectionEffect();
        }, hero.ForceKill);
    }

    public void OpenRankingPopup()
    {
        if (rankingPopup is null) Log.Warning("[PopupCanvasManager] rankingPopup not assigned");
        else rankingPopup.Open();
    }

    public void OpenMembershipPopup()
    {
        if (membershipPopup is null) return;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        UIManager.Instance?.OpenPopup(membershipPopup);
    }

    public void OpenSweepConfirmPopup(int accelerationTicketCount, Action? onConfirm, Action? onCancel)
    {
        if (sweepConfirmPopup is null)
        {
            Log.Error("[Sweep] SweepConfirmPopup reference is missing.");
            return;
        }
        sweepConfirmPopup.SetTitle(Table, "UI_SweepMode_Name");
        sweepConfirmPopup.SetComposedDescription(Table, "UI_SweepMode_UseAccelerationTicket_Info", "UI_SweepMode_ConsumeEntryMaterial_Info", "");
        sweepConfirmPopup.SetSweepTicketDisplay(1, accelerationTicketCount);
        sweepConfirmPopup.Open(onConfirm, onCancel);
    }

    /// <summary>With nothing to ask with, nothing is bought.</summary>
    public void OpenMembershipConfirmPopup(string productDisplayName, Action? onConfirm, Action? onCancel)
    {
        if ((membershipConfirmPopup ?? giveupPopup) is not { } popup)
        {
            onCancel?.Invoke();
            return;
        }
        popup.SetTitle(Table, "popup.membership");
        popup.SetDescription(Table, "popup.membership_ask", productDisplayName);
        popup.Open(onConfirm, onCancel);
    }
}
