/*
 * Tests the profile service against a server whose reads stay open until the test answers them,
 * which makes it possible to cancel, fail or overtake a read at an exact moment. A typical test
 * asks the service, lets the fake server tell or fail, and settles the driver so that waiting
 * tasks go on before it looks. Names announced by the change event are gathered in a list, which
 * shows how often and in what order changes were told. Updates are answered at once, with later
 * times than the usual read.
 */
using OutGame.Backend;
using Xunit;

public sealed class UserProfileServiceTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly HeldProfiles _server = new();
    readonly UserProfileService _service;
    readonly List<string> _told = [];

    public UserProfileServiceTests()
    {
        _service = new(_server);
        _service.OnProfileChanged += profile => _told.Add(profile.displayName);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void All_who_ask_share_one_read_and_then_what_is_known()
    {
        // Only the first caller has this token. Cancelling it ends his task alone, while the
        // shared read goes on for the second.
        using var leaves = new CancellationTokenSource();
        Task<ProfileMineDto> first = _service.GetMineAsync(false, leaves.Token),
            second = Ask(false);
        leaves.Cancel();
        _server.Tell("Arin", 5);
        Settle();
        // The third ask comes after the answer and is served from what is known, so the server has
        // still counted one read.
        Assert.Equal((true, "Arin", "Arin", 1), (first.IsCanceled, Name(second), Name(Ask(false)), _server.Reads));
        // A read that fails leaves what was known.
        Task<ProfileMineDto> again = Ask(true);
        _server.Fail();
        Settle();
        Assert.Equal(("Arin", 2), (Name(again), _server.Reads));
    }

    /// <summary>
    /// With nothing known yet, a failure reaches the caller. It must not be kept as the shared
    /// read, or the second ask would get the same failure.
    /// </summary>
    [Fact]
    public void After_a_lost_answer_the_next_one_asks_again()
    {
        Task<ProfileMineDto> first = Ask(false);
        _server.Fail();
        Settle();
        Task<ProfileMineDto> second = Ask(false);
        _server.Tell("Arin", 5);
        Settle();
        Assert.Equal((true, "Arin", "Arin"), (first.IsFaulted, Name(second), _service.Current?.displayName));
    }

    /// <summary>
    /// Arin at time 5 is known first. Bo replaces him at 9 and even at the older 4, because the
    /// name differs. Arin at 4 looks the same and is older, so 5 is kept.
    /// </summary>
    [Theory]
    [InlineData("Bo", 9, 9)]
    [InlineData("Bo", 4, 4)]
    [InlineData("Arin", 4, 5)]
    public void What_looks_different_counts_whatever_its_time(string name, long at, long kept)
    {
        Read("Arin", 5);
        Read(name, at);
        Assert.Equal((name, kept), (_service.Current?.displayName, _service.Current?.profileUpdatedAt));
    }

    [Fact]
    public void A_slow_read_never_brings_the_old_name_back()
    {
        Read("Arin", 5);
        Task<ProfileMineDto> slow = Ask(true);
        // The update ends while the forced read is still open. The read then answers with Arin,
        // who looks different and would win by the rule above, so a read that an update has
        // overtaken must be dropped. Its caller gets Bo, and no third change is told.
        _service.UpdateDisplayNameAsync("Bo", TestContext.Current.CancellationToken);
        Settle();
        _server.Tell("Arin", 5);
        Settle();
        Assert.Equal(("Bo", "Bo", "Arin Bo"), (Name(slow), _service.Current?.displayName, string.Join(' ', _told)));
    }

    /// <summary>Kaen has no portrait, so the one of the hero before him stays until the next one.</summary>
    [Fact]
    public void His_face_is_the_hero_that_he_plays_unless_he_has_chosen_another()
    {
        _service.BeginAsAsync(PlayerType.E100);
        Assert.Equal("character_E100_0", FaceAfter(PlayerType.E100, PlayerType.Kaen));
        Assert.Equal("character_Niv_0", FaceAfter(PlayerType.Kaen, PlayerType.Niv));
        _service.UpdateAvatarAsync("character_E100_0", null, TestContext.Current.CancellationToken);
        // The chosen face is E100, not that of Niv, the hero played before, so it counts as the
        // player's own choice and Archer doesn't replace it.
        Assert.Equal("character_E100_0", FaceAfter(PlayerType.Niv, PlayerType.Archer));

        string? FaceAfter(PlayerType before, PlayerType hero)
        {
            // Lets the step before finish, since the calls to begin and to update above aren't
            // awaited.
            Settle();
            _service.FollowAsync(before, hero);
            Settle();
            return _service.Current?.avatarId;
        }
    }

    [Fact]
    public void Nothing_is_left_for_the_next_account()
    {
        Read("Arin", 5);
        // The unlocked frames are kept outside the service, in a static registry that the read has
        // filled. Clearing the service has to empty that as well.
        Assert.True(ProfileFrameRegistry.IsUnlocked("raid_season_1_gold"));
        _service.ClearCache();
        Assert.Equal(
            (null, false, false),
            (_service.Current, _service.HasFetched, ProfileFrameRegistry.IsUnlocked("raid_season_1_gold"))
        );
    }

    /// <summary>
    /// A task that hasn't succeeded gives its status as text, so a wrong outcome shows up in the
    /// comparison and doesn't throw or block.
    /// </summary>
    string Name(Task<ProfileMineDto> asked) =>
        asked.IsCompletedSuccessfully ? _driver.Ask(_ => asked).displayName : $"{asked.Status}";

    Task<ProfileMineDto> Ask(bool force) => _service.GetMineAsync(force, TestContext.Current.CancellationToken);

    /// <summary>
    /// Asks before telling, because an answer needs a waiting question: on an empty queue Dequeue
    /// throws. The read is forced, so it reaches the server even when a profile is known.
    /// </summary>
    void Read(string name, long at)
    {
        Ask(true);
        _server.Tell(name, at);
        Settle();
    }

    void Settle() => _driver.Run(0.05f);

    /// <summary>A server that answers when the test says so, the oldest question first.</summary>
    sealed class HeldProfiles : IProfileBackendClient
    {
        readonly Queue<TaskCompletionSource<ProfileGetMineResponse>> _asked = new();

        public int Reads { get; private set; }

        public void Tell(string name, long at) =>
            _asked.Dequeue().SetResult(new() { ok = true, profile = Profile(name, at) });

        public void Fail() => _asked.Dequeue().SetException(new InvalidOperationException("no line"));

        public Task<ProfileGetMineResponse> GetMineAsync(CancellationToken ct)
        {
            Reads++;
            _asked.Enqueue(new());
            // The last in the queue is the question just added. The token is ignored, so a read
            // stays open until Tell or Fail answers it.
            return _asked.Last().Task;
        }

        public Task<ProfileUpdateDisplayNameResponse> UpdateDisplayNameAsync(
            string displayName,
            CancellationToken ct
        ) =>
            Task.FromResult(
                new ProfileUpdateDisplayNameResponse
                {
                    ok = true,
                    changed = true,
                    profile = Profile(displayName, 6),
                }
            );

        public Task<ProfileUpdateAvatarResponse> UpdateAvatarAsync(
            string? avatarId,
            string? frameId,
            CancellationToken ct
        ) =>
            Task.FromResult(
                new ProfileUpdateAvatarResponse
                {
                    ok = true,
                    changed = true,
                    profile = Profile("Arin", 7, avatarId),
                }
            );

        static ProfileMineDto Profile(string name, long at, string? face = null) =>
            new()
            {
                displayName = name,
                avatarId = face ?? "",
                profileUpdatedAt = at,
                ownedProfileFrameIds = ["raid_season_1_gold"],
            };
    }
}
