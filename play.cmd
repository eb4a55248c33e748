@echo off
rem Starts the game. Other words: play help
cd /d "%~dp0"
where dotnet >nul 2>nul || (echo Sunmere needs the .NET 10 SDK: install it from https://dotnet.microsoft.com/download and start this again. & exit /b 1)
call content\fonts\restore.cmd
dotnet build src\sunmere\Sunmere.csproj -c Release -v q --nologo || exit /b 1
dotnet src\sunmere\bin\Release\net10.0\sunmere.dll %*
