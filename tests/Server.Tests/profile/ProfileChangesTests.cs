using Xunit;

public sealed class ProfileChangesTests
{
    [Fact]
    public async Task The_first_name_is_free_and_each_other_one_is_paid_once()
    {
        await using OneAccount account = await OneAccount.Start();
        ProfileMineDto mine = (await account.Ask<ProfileGetMineResponse>("profileGetMine")).profile;
        Assert.Equal(
            ("", "", "character_Warrior_0", "default", 0),
            (mine.displayName, mine.displayNameNormalized, mine.avatarId, mine.frameId, mine.displayNameChangeCount)
        );
        Assert.Equal(
            "Arin 0 True, Arin 0 False, Имя 100 True, Имя 0 False, 名前 100 True",
            string.Join(
                ", ",
                await Name(" Arin "),
                await Name("Arin"),
                await Name("Имя"),
                await Name("Имя"),
                await Name("名前")
            )
        );
        mine = (await account.Ask<ProfileGetMineResponse>("profileGetMine")).profile;
        Assert.Equal((3, "名前"), (mine.displayNameChangeCount, mine.displayNameNormalized));
        // Three changes within one moment, and each is later than the one before.
        Assert.True(mine.profileUpdatedAt >= account.Clock.GetUtcNow().ToUnixTimeMilliseconds() + 2);
        // 100 of the 300 that everybody begins with are left, then none.
        await Name("Bo");
        Assert.Equal("400 DISPLAY_NAME_INSUFFICIENT_STARGEM", await Refusal(account.Player, "José"));
        Assert.Equal("Bo", (await account.Ask<ProfileGetMineResponse>("profileGetMine")).profile?.displayName);

        async Task<string> Name(string name)
        {
            ProfileUpdateDisplayNameResponse answer = await Rename(account, name);
            return $"{answer.profile?.displayName} {answer.starGemCharged} {answer.changed}";
        }
    }

    [Theory]
    [InlineData(
        "Player_01, 가나다-abc, ___, José, Ærø, なまえ, Cassandra, Michelle, Essex, Hancock, Scunthorpe, 시발점, 가나다라마바사아자차카타",
        ""
    )]
    [InlineData(
        "a\nb, a b, a\u3000b, a×b, λ, ㄱ, 😀, Jose\u0301, <b>x</b>, xBullShitx, ＷＨＯＲＥ, 개새끼야",
        "DISPLAY_NAME_INVALID_CHARS"
    )]
    [InlineData("가나다라마바사아자차카타파", "DISPLAY_NAME_TOO_LONG")]
    [InlineData(" ", "DISPLAY_NAME_TOO_SHORT")]
    public async Task Only_good_names_are_taken(string names, string refused)
    {
        await using OneAccount account = await OneAccount.Start();
        int number = 1;
        foreach (string name in names.Split(", "))
        {
            number++;
            // Each name is the first one of another player.
            TestPlayer player = await TestPlayer.SignIn(account.Server, number);
            Assert.Equal(
                (name, refused),
                (name, (await Refusal(player, name)).Replace("400 ", "", StringComparison.Ordinal))
            );
        }
    }

    [Fact]
    public async Task Nobody_takes_the_name_of_somebody_else_until_he_gives_it_up()
    {
        await using OneAccount account = await OneAccount.Start();
        TestPlayer other = await TestPlayer.SignIn(account.Server, 2);
        await Rename(account, "Arin");
        foreach (string same in (string[])["Arin", "ARIN", "arin"])
        {
            (int status, string text) = await other.Send(
                "profileUpdateDisplayName",
                $$"""{"displayName":"{{same}}"}"""
            );
            Assert.Equal(400, status);
            // The game looks for exactly this.
            Assert.Contains("\"code\":\"DISPLAY_NAME_TAKEN\"", text, StringComparison.Ordinal);
        }
        Assert.Equal("arin", (await Rename(account, "arin")).profile?.displayName);
        await Rename(account, "Bo");
        Assert.Equal(
            "Arin",
            (
                await other.Ask<ProfileUpdateDisplayNameResponse>(
                    "profileUpdateDisplayName",
                    new ProfileUpdateDisplayNameRequest { displayName = "Arin" }
                )
            )
                .profile
                ?.displayName
        );
    }

    [Fact]
    public async Task He_wears_only_what_is_his()
    {
        await using OneAccount account = await OneAccount.Start();
        string[] wishes =
        [
            "character_Mage_0",
            "character_1_0",
            "character_Mage_1",
            "character_Archer_0",
            "character_Kaen_0",
            "character_Mage",
            "default",
            "frame_premium",
            "frame_challenger",
            "frame_transcendent",
            "raid_season_1_gold",
            "frame",
        ];
        List<string> granted = [];
        foreach (string wish in wishes)
        {
            bool isHead = wish.StartsWith("character", StringComparison.Ordinal);
            object asked = isHead
                ? new ProfileUpdateAvatarOnlyRequest { avatarId = wish }
                : new ProfileUpdateAvatarFrameOnlyRequest { frameId = wish };
            try
            {
                ProfileUpdateAvatarResponse answer = await account.Ask<ProfileUpdateAvatarResponse>(
                    "profileUpdateAvatar",
                    asked
                );
                granted.Add($"{answer.profile?.avatarId} {answer.profile?.frameId} {answer.changed}");
            }
            catch (InvalidOperationException) { }
        }
        Assert.Equal(
            [
                "character_Mage_0 default True",
                "character_Mage_0 default False",
                "character_Mage_0 default False",
                "character_Mage_0 frame_premium True",
            ],
            granted
        );
    }

    static Task<ProfileUpdateDisplayNameResponse> Rename(OneAccount account, string name) =>
        account.Ask<ProfileUpdateDisplayNameResponse>(
            "profileUpdateDisplayName",
            new ProfileUpdateDisplayNameRequest { displayName = name }
        );

    /// <summary>Why the server refuses the name; empty when it gives him that name.</summary>
    static async Task<string> Refusal(TestPlayer player, string name)
    {
        try
        {
            await player.Ask<ProfileUpdateDisplayNameResponse>(
                "profileUpdateDisplayName",
                new ProfileUpdateDisplayNameRequest { displayName = name }
            );
        }
        catch (InvalidOperationException problem)
        {
            return problem.Message;
        }
        return "";
    }
}
