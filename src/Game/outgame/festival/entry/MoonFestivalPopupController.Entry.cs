/*
 * Runs the popup in which a song and a difficulty are chosen, with its music preview and the
 * scenery behind it. Both ways of opening lead to ReopenEntry, which fetches the popup once,
 * connects its controls, then fills it and starts the preview. Each step changes the selection,
 * calls Apply and slides the stepper. The popup calls back from its animations to show or remove
 * the scenery and to leave the list of modes. While _launching is set, steps and reopening are
 * ignored, and closing neither restores the music nor drops the list.
 */
using Engine;

/// <summary>The festival's entry: the popup in which the player chooses a song and its difficulty.</summary>
public sealed partial class MoonFestivalPopupController
{
    /// <summary>
    /// Opens the entry for a player who comes from the camp. The list of modes was opened only on the way, so it closes
    /// together with the entry.
    /// </summary>
    public void OpenEntryFromCamp()
    {
        // OpenEntry clears _isFromCamp, so the flag can be set only afterwards.
        OpenEntry();
        _isFromCamp = true;
    }

    public void OpenEntry()
    {
        _isFromCamp = false;
        ReopenEntry();
    }

    public void CloseEntry()
    {
        if (_entry is { IsAlive: true } entry)
            entry.Close();
    }

    internal void OnEntryPopupClosing() => _preview.Stop(restoresMusic: !_launching);

    internal void ShowWater(MoonFestivalEnterPopupUI entry)
    {
        if (_water is not null || MoonFestivalPlayController.IsRunning)
            return;
        _water = new(MoonFesModeManager.RequireInstance(), entry);
        _water.Show(SelectedSongIndex);
    }

    /// <summary>
    /// The popup calls this both from its closing animation and when it is disabled. Clearing the
    /// field makes the second call do nothing and lets ShowWater build the scenery anew.
    /// </summary>
    internal void HideWater()
    {
        _water?.GiveBack();
        _water = null;
    }

    internal void LeaveList()
    {
        if (_isFromCamp && !_launching)
            UIManager.Instance.DropPopup(Object.Need<EventModePopupUI>());
    }

    public void StepSong(int delta)
    {
        if (_launching || Settings is not { songs.Length: var count } settings)
            return;
        _errorKey = null;
        // The remainder of a negative number is negative in C#, hence the second one. With 5
        // songs, a step of -1 from index 0 gives -1, then 4.
        SelectedSongIndex = ((SelectedSongIndex + delta) % count + count) % count;
        _water?.Show(SelectedSongIndex);
        Apply();
        if (count > 1)
            _entry?.song.Slide(delta);
        PlayPreview(settings);
    }

    public void StepDifficulty(int delta)
    {
        if (_launching)
            return;
        const int Count = MoonFestivalRules.DifficultyCount;
        // Difficulties count from 1, so the value is shifted to 0 for the wrapping and back again.
        // A step of -1 from 1 leads to Count.
        SelectedDifficulty = ((SelectedDifficulty - 1 + delta) % Count + Count) % Count + 1;
        Apply();
        _entry?.difficulty.Slide(delta);
    }

    /// <summary>Opens the entry, also again after a song. Where it leads back to stays as it was.</summary>
    void ReopenEntry()
    {
        if (
            Settings is not { } settings
            || !EventActive
            || !MoonFestivalRules.IsSongUnlocked(settings.songs[0])
            || _launching
            || MoonFestivalPlayController.IsRunning
        )
            return;
        // The handlers are added only when the popup is first fetched. Adding them at each opening
        // would make one press step several times.
        if (_entry is null)
        {
            _entry = Popups.Get<MoonFestivalEnterPopupUI>();
            _entry.Configure(this);
            _entry.song.Stepped += StepSong;
            _entry.difficulty.Stepped += StepDifficulty;
            _entry.enterButton.Clicked += Launch;
            _entry.rewardIcon.picture = eventResources.currencyItem?.itemIcon;
        }
        // PlayPreview does nothing unless the popup's object is on, so it has to follow Open.
        _entry.Open();
        Apply();
        PlayPreview(settings);
    }

    void ShowEntry(MoonFestivalEnterPopupUI entry, bool isActive)
    {
        MoonCollectSongCharts song = SelectedSong;
        entry.closeButton?.isPressable = !_launching;
        entry.song.value.WriteBy(() => StageNames.Of(song.theme).Name);
        entry.difficulty.value.WriteBy(() => MoonFestivalRules.DifficultyName(SelectedDifficulty));
        entry.song.Offer(hasLess: true, hasMore: true, _launching);
        entry.difficulty.Offer(hasLess: true, hasMore: true, _launching);
        entry.ShowRecord(MoonCollectLocalRecords.Load(song.songId, SelectedDifficulty));
        // Without a Status nothing counts as left, so the reward reads 0 and the notice with the
        // time until the next reset appears.
        int left = Math.Max(0, Status?.minigameRemaining ?? 0);
        // Shows what a clear would really bring: if it is worth 300 but only 120 are left today,
        // 120.
        entry.rewardText.Value = Math.Min(MoonFestivalRules.CompletionReward(SelectedDifficulty, cleared: true), left)
            .ToString("N0", Texts.Writing);
        entry.fullText.Object.IsOn = entry.nextDay.Object.IsOn = left == 0;
        entry.nextDay.Show("time.clock", TimeLeft.Until(DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, 0)));
        bool isUnlocked = MoonFestivalRules.IsSongUnlocked(song);
        // A locked song shows how to open it, even if there is an error to tell. StepSong clears
        // the error.
        entry.enterText.WriteBy(() =>
            isUnlocked ? Game.Of<Texts>().Get(_errorKey ?? "UI_Enter_Name") : MoonFestivalRules.LockedSongText(song)
        );
        entry.enterButton.isPressable =
            isActive && isUnlocked && !_launching && Status is { minigameRewardsAvailable: true };
    }

    void PlayPreview(MoonCollectSettings settings)
    {
        if (_entry is not { Object.IsOn: true } || MoonFestivalPlayController.IsRunning)
            return;
        MoonCollectDifficulty difficulty = settings.GetSongDifficulty(SelectedSongIndex, SelectedDifficulty);
        _preview.Play(SelectedSong, difficulty.chart!.song!); // GetSongDifficulty refuses a chart without music.
    }
}
