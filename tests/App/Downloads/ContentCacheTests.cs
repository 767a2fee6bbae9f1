using Storvane.Player;
using Storvane.Samples.Story;
using Xunit;

namespace Storvane.App.Tests;

public sealed class ContentCacheTests : IDisposable
{
    private readonly Town _town = new();
    private readonly List<DownloadProgress> _heard = [];

    public void Dispose() => _town.Dispose();

    [Fact]
    public async Task ADownloadThatWasCutGoesOnWithTheRest()
    {
        var content = await OpenContent();
        var failure = await Assert.ThrowsAsync<ClientException>(() => content.Download(Town.Assets, progress =>
        {
            _heard.Add(progress);
            _town.Service.Fault = progress.SizeKb < 4 ? null : new ServiceFault { IsCut = true };
        }));
        Assert.Equal("resource download error", failure.Message);
        Assert.Equal([new(0, 6), new(2, 6), new(4, 6)], _heard);
        Assert.Equal([Town.Assets[0], Town.Assets[1], .. Enumerable.Repeat(Town.Assets[2], 5)], _town.TakeFiles());

        _town.Service.Fault = null;
        _heard.Clear();
        content = await OpenContent();
        Assert.Equal(2, content.GetDownloadSizeKb(Town.Assets));
        Assert.Equal(1, await content.Download([.. Town.Assets, "unknown"], _heard.Add));
        Assert.Equal([new(0, 2), new(2, 2)], _heard);
        Assert.Equal([Town.Assets[2]], _town.TakeFiles());

        content.RemoveUnusedFiles();
        Assert.Equal(0, await content.Download(Town.Assets));
        Assert.Equal(2048, (await Town.Load(content, @"C2\ONE.png"))!.Length);
        Assert.Empty(_town.TakeFiles());
    }

    [Fact]
    public async Task WithoutRoomNothingIsFetched()
    {
        var resources = await SignIn();
        var content = new ContentCache(resources, _town.Folder("full")) { FreeMegabytes = () => 10 };
        var failure = await Assert.ThrowsAsync<ClientException>(() => content.Download(Town.Assets, preserveExtraSpaceMb: 9));
        Assert.Equal("NOT_ENOUGH_AVAILABLE_SPACE", failure.TextKey);
        Assert.Empty(_town.TakeFiles());
        Assert.Equal(3, await content.Download(Town.Assets, preserveExtraSpaceMb: 8));

        // Others may fill the disk meanwhile.
        var free = 10;
        content = new ContentCache(resources, _town.Folder("filling")) { FreeMegabytes = () => free };
        failure = await Assert.ThrowsAsync<ClientException>(() => content.Download(Town.Assets, _ =>
        {
            free = 0;
            _town.Service.Fault = new ServiceFault { IsCut = true };
        }));
        Assert.Equal("NOT_ENOUGH_AVAILABLE_SPACE", failure.TextKey);
    }

    [Fact]
    public async Task WhatLiesOnThisMachineIsOnlyFetchedWhenItIsSomethingElse()
    {
        var resources = (await SignIn()).Where(resource => Town.Assets.Contains(resource.Path)).ToArray();
        var brought = _town.Folder("brought");
        await new ContentCache(resources, Path.Combine(brought, "story")).Download(Town.Assets);
        File.WriteAllText(Path.Combine(brought, "story", resources[0].Hash), "something else");
        _town.TakeFiles();

        var content = new ContentCache(resources, _town.Folder("cache")) { SearchRoot = brought };
        Assert.Equal(3, await content.Download(Town.Assets));
        Assert.Equal([resources[0].Path], _town.TakeFiles());
    }

    [Fact]
    public async Task AFilmIsKeptUnderANameThatPlayersKnow()
    {
        var film = (await SignIn()).Single(resource => resource.Path == Town.Assets[0]) with { Path = "film.mp4" };
        var folder = _town.Folder("films");
        var content = new ContentCache([film], folder);
        await content.Download([film.Path]);
        content.RemoveUnusedFiles();
        Assert.Equal(0, await content.Download([film.Path]));
        Assert.Equal(Path.Combine(folder, film.Hash + ".mp4"), AddressOf(content));
        Assert.Null(AddressOf(new ContentCache([film with { EncryptLocal = true }], folder)));
        // A service may not name a file of this machine.
        Assert.Null(AddressOf(new ContentCache([film with { Url = Path.GetFullPath("film.mp4"), EncryptionKey = null }], null)));

        string? AddressOf(ContentCache cache)
        {
            ResourceProvider.Current = cache;
            _ = ResourceProvider.TryGetUrl(film.Path, out var address);
            ResourceProvider.Current = null;
            return address;
        }
    }

    [Fact]
    public async Task OnlyCheckedContentIsKept()
    {
        var one = (await SignIn()).Single(resource => resource.Path == Town.Assets[0]);
        var folder = _town.Folder("cache");
        _town.Service.Fault = new ServiceFault { NoDigest = true };
        var outdated = new ContentCache([one with { Hash = new string('0', 32) }], folder);
        Assert.NotNull(await Town.Load(outdated, one.Path));
        Assert.Empty(Directory.EnumerateFiles(folder));

        _town.Service.Fault = new ServiceFault { WrongDigest = true };
        Assert.Null(await Town.Load(new ContentCache([one], folder), one.Path));
        _town.Service.Fault = null;
        var content = await Town.Load(new ContentCache([one with { EncryptLocal = true }], folder), one.Path);
        Assert.NotEqual(content, File.ReadAllBytes(Path.Combine(folder, one.Hash)));
        _town.TakeFiles();
        Assert.Equal(content, await Town.Load(new ContentCache([one with { EncryptLocal = true }], folder), one.Path));
        Assert.Empty(_town.TakeFiles());
    }

    [Fact]
    public async Task FilesOfAnEarlierVersionNeedntComeAgain()
    {
        var resources = await SignIn();
        var one = resources.Single(resource => resource.Path == Town.Assets[0]);
        var folders = _town.Start().Folders;
        var earlier = Directory.CreateDirectory(Path.Combine(folders.Cache, "app", "assets", Town.Package));
        File.WriteAllBytes(Path.Combine(earlier.FullName, one.Hash), (await Town.Load(new ContentCache([one], null), one.Path))!);
        _town.TakeFiles();

        var content = ContentCache.Open(folders, Town.Package, resources);
        Assert.Equal(2048, (await Town.Load(content, one.Path))!.Length);
        Assert.Empty(_town.TakeFiles());
        Assert.False(Directory.Exists(earlier.FullName));
    }

    [Fact]
    public async Task WhatTheDiskHasDamagedIsFetchedAgain()
    {
        var resources = (await SignIn()).Where(resource => Town.Assets.Contains(resource.Path)).ToArray();
        resources[0] = resources[0] with { EncryptLocal = true };
        var folder = _town.Folder("cache");
        var content = new ContentCache(resources, folder);
        await content.Download(Town.Assets);
        File.WriteAllBytes(Path.Combine(folder, resources[1].Hash), new byte[2048]);

        await content.RemoveDamagedFiles(Town.Assets);
        Assert.Equal(1, await content.Download(Town.Assets));
        Assert.Equal(resources[1].Path, _town.TakeFiles()[^1]);

        File.WriteAllBytes(Path.Combine(folder, resources[2].Hash), new byte[2048]);
        Assert.NotEqual(new byte[2048], await Town.Load(content, resources[2].Path));
        Assert.Equal([resources[2].Path], _town.TakeFiles());
    }

    [Fact]
    public async Task HashesThatAreNoDigestsMakeNoFileDamaged()
    {
        var resources = (await SignIn()).Where(resource => Town.Assets.Contains(resource.Path))
            .Select((resource, number) => resource with { Hash = $"{number:d32}" });
        var content = new ContentCache(resources, _town.Folder("cache"));
        await content.Download(Town.Assets);
        _town.TakeFiles();
        foreach (var path in Town.Assets)
            Assert.Equal(2048, (await Town.Load(content, path))!.Length);
        Assert.Single(_town.TakeFiles()); // to find out
    }

    [Theory]
    [InlineData("")]
    [InlineData("..")]
    [InlineData("../up")]
    [InlineData("a\\b")]
    [InlineData("C:")]
    public void NamesFromOutsideLeadNowhereElse(string name)
    {
        Assert.Throws<ClientException>(() => ContentCache.Open(_town.Start().Folders, name, []));
        Assert.Throws<ClientException>(() => new ContentCache([new("a.png", name, "")], _town.Folder("cache")));
        Assert.Matches("^[0-9a-f]{64}$", LanguageName.Folder(name));
    }

    private async Task<IReadOnlyList<ResourceInfo>> SignIn()
    {
        var machine = _town.Start();
        await machine.SignIn();
        _town.TakeFiles();
        return await machine.Client.Drama.ListFiles();
    }

    private async Task<ContentCache> OpenContent() => ContentCache.Open(_town.Start().Folders, Town.Package, await SignIn());
}
