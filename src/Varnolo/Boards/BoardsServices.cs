/*
 * Creates the board's view service and input controller, hands both to the board game and
 * registers them for other code. IBoardGameService must be registered before RegisterBoard runs,
 * which fetches it and uses it at once.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Boards;

internal static class BoardsServices
{
    public static void RegisterBoard(IServiceRegistry services)
    {
        var boardView = new BoardViewService(autoInitialize: true);
        services.RegisterService(boardView);
        var boardGame = services.GetService<IBoardGameService>()!;
        var inputController = new InputController(autoInitialize: true);
        boardGame.RegisterViewService(boardView);
        boardGame.RegisterInputController(inputController);
        services.RegisterService<IInputController>(inputController);
    }
}
