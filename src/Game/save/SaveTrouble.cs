using System.Collections;
using Engine;

/// <summary>Tells the player when his save was damaged, or when the disk doesn't take a new one.</summary>
public sealed class SaveTrouble(SaveLoadDataManager save)
{
    bool _isRefusalTold;

    /// <summary>Called after the file was read.</summary>
    /// <param name="isLost">No older save could take the place of the damaged one.</param>
    public void TellDamage(LocalSaveWriter file, bool isLost)
    {
        if (file.WasDamaged)
        {
            Log.Error($"[save] Load failed. Using {(isLost ? "default data" : "the save before it")}.");
            Tell(isLost ? "save.lost" : "save.damaged");
        }
        else if (file.IsRefused)
            Tell("program.unreadable", Game.Of<IFiles>().PlaceOf(SaveLoadDataManager.FileName));
    }

    /// <summary>
    /// Called when the server inside the game has found its file damaged. The player's own save is whole.
    /// </summary>
    /// <param name="isLost">No older one could take its place.</param>
    /// <param name="told">Called when he can read it, which he can't before he is in his camp.</param>
    public void TellDamagedAccounts(bool isLost, Action told) =>
        Tell(isLost ? "save.accounts_lost" : "save.damaged", told: told);

    /// <summary>Called for each save that fails. The player reads of it once, until a save succeeds again.</summary>
    public void TellRefusal(Exception problem)
    {
        if (_isRefusalTold || !save.IsAlive)
            return;
        _isRefusalTold = true;
        // Whoever looks for room on a disk that has enough never finds out why nothing is saved.
        if (problem is UnauthorizedAccessException)
            Tell("save.forbidden", Game.Of<IFiles>().PlaceOf(SaveLoadDataManager.FileName));
        else
            Tell("save.failed");
    }

    public void EndRefusal() => _isRefusalTold = false;

    /// <summary>Waits until there are screens, since the save is read before the first one.</summary>
    void Tell(string message, string? file = null, Action? told = null)
    {
        save.Run(Co_Tell());

        IEnumerator Co_Tell()
        {
            yield return Wait.Until(static () =>
                PopupCanvasManager.InstanceOrNone is { Object.IsActive: true, systemMessageUI.IsShowing: false }
            );
            PopupCanvasManager.Instance.ShowSystemMessage(
                file is null ? message : Game.Of<Texts>().Format(message, file),
                waitForClick: true
            );
            told?.Invoke();
        }
    }
}
