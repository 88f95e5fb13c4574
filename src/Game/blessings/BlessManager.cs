using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;
using OutGame.Analytics;

/// <summary>Gives a hero his blessings: those that the player places on the board, and those of a loaded run.</summary>
public sealed class BlessManager : Singleton<BlessManager>
{
    const float SecondsToSound = 0.3f;

    public BlessingOffers Offers { get; } = new();

    /// <summary>Replaces the hero's blessings with those of the run. The board must be loaded after this.</summary>
    public void LoadFromRuntime(Player player)
    {
        Offers.Clear();
        List<BlessInstance> blessings =
        [
            .. SaveLoadDataManager
                .Instance.Runtime.blessings.Select(BlessSaveDataUtility.ToInstance)
                .OfType<BlessInstance>(),
        ];
        blessings.ForEach(Offers.MarkAcquired);
        player.currentPlayerBlesses.Load(blessings);
    }

    /// <summary>Takes all blessings and their effects from every hero.</summary>
    public void ClearAllPlayersArtifacts() =>
        GameManager.AllPlayers.ForEach(hero => hero.currentPlayerBlesses.ClearAllArtifacts(clearDictionary: true));

    /// <summary>Applies what the player has confirmed on the board.</summary>
    /// <param name="newBless">
    /// Missing from the board if a curse has destroyed it or it was used up. Null if the player refused it.
    /// </param>
    /// <param name="removedBless">
    /// The blessing that was given up for it, or the new one itself if that was refused.
    /// </param>
    public void ConfirmBlessingPlacement(
        Player player,
        BlessInstance? newBless,
        BlessInstance? removedBless,
        BlessInstance?[,] finalBoardState
    )
    {
        PlayerBlesses hero = player.currentPlayerBlesses;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Blessings.ChangeAsOne(() =>
        {
            GiveUp(hero, removedBless);
            if (newBless is not null)
                Receive(hero, save, newBless, isKept: finalBoardState.Cast<BlessInstance?>().Contains(newBless));
            BingoManager.Instance.UpdateBoardState(finalBoardState);
        });
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.GetBlessing,
            player.Object.Position,
            category: EffectCategory.Player
        );
        Run(Co_Sound(player.Object.Position));
        save.PersistHubPreparationNow();
    }

    static void GiveUp(PlayerBlesses hero, BlessInstance? blessing)
    {
        if (blessing is not null && hero.MyArtifacts.ContainsKey(blessing.InstanceID))
            hero.RemoveBlessing(blessing.InstanceID);
        else
            KarmaRuntimeModifiers.NotifyBlessingRemoved(blessing);
    }

    /// <param name="isKept">False if a curse has destroyed the blessing, or it was used up.</param>
    void Receive(PlayerBlesses hero, SaveLoadDataManager save, BlessInstance blessing, bool isKept)
    {
        if (isKept)
            Keep(hero, save, blessing);
        else
            Offers.MarkBlessingAsRunExcludedIfApplicable(blessing);
        save.CampPriorities.ConsumePaid(blessing.BaseData.itemID);
        // Nothing was won if a blessing only moves from the camp's board to one of another size.
        if (!blessing.FromCampBoardSizeTransfer)
            AnalyticsEventManager.Instance.LogShrineBlessingObtained(
                isKept,
                blessing.BaseData.Name,
                blessing.BaseData.itemID,
                blessing.FromBlessingAltarGrant && !save.Progress.campTempleBlessingConsumedThisCycle
            );
        CloseTempleOfCamp(save, blessing);
    }

    void Keep(PlayerBlesses hero, SaveLoadDataManager save, BlessInstance blessing)
    {
        if (hero.MyArtifacts.ContainsKey(blessing.InstanceID))
            return;
        hero.AddBlessing(blessing);
        save.Runtime.blessings.Add(BlessSaveDataUtility.FromInstance(blessing));
        Offers.MarkAcquired(blessing);
        if (blessing.BaseData.IsBossBlessing)
            save.MarkBlessingDiscovered(blessing.BaseData.itemID);
        if (
            blessing.FromBlessingAltarGrant
            && save.CurrentStage is not (StageType.Camp or StageType.Tutorial)
            && !TutorialManager.Instance.IsTutorialActive
        )
            KarmaManager.Instance.TryUnlockNextLowestTierBlessFromShrine(out _, blessing.BaseData.itemID);
    }

    /// <summary>
    /// The temple gives one blessing before each run, even if a curse destroys it. Otherwise players could break all
    /// curses with its gifts.
    /// </summary>
    static void CloseTempleOfCamp(SaveLoadDataManager save, BlessInstance blessing)
    {
        if (
            blessing is { FromBlessingAltarGrant: true, BaseData.IsBossBlessing: true }
            && save.CurrentStage == StageType.Camp
            && !TutorialManager.Instance.IsTutorialActive
        )
            save.Progress.campTempleBlessingConsumedThisCycle = true;
    }

    static IEnumerator Co_Sound(Vector2 place)
    {
        yield return Wait.Seconds(SecondsToSound);
        Sfx.PlayAt(SfxId.Blessing_Acquire, place);
    }
}
